#include "presentation/hud/gameplay_view_controller.h"

#include "engine/core/routine.h"
#include "presentation/hud/gameplay_emoji_panel_view_controller.h"
#include "presentation/hud/score_change_view.h"

namespace presentation {

namespace {
constexpr float kMatchStartVisualDelay = 2;  // seconds
}

void GameplayViewController::Present() {
  TView().StartRoutine(
      core::CallAfter(kMatchStartVisualDelay, [self = core::Ref<GameplayViewController>(this)] {
        if (self) self->_gameplayLoaded = true;
      }));
  TView().ScoresView().PlayEnterAnimation();
}

void GameplayViewController::Destroy() {
  ViewControllerImplementation::Destroy();
  DismissAttachedControllers();
  _matchHandler = std::make_shared<match::NullMatchHandler>();  // whose match holds this screen
}

void GameplayViewController::SetupForfeitButton(std::function<void()> forfeitCallback) {
  _forfeitCallback = std::move(forfeitCallback);
  TView().ScoresView().SetupForfeitButton([this] { ForfeitButtonClick(); });
}

bool GameplayViewController::IsChatOpen() const {
  return std::ranges::any_of(AttachedViewControllers(), [](const Pointer& attached) {
    const auto* chat = dynamic_cast<const GameplayEmojiPanelViewController*>(attached.get());
    return chat && chat->TView().IsPanelActive();
  });
}

void GameplayViewController::OnApplicationBackKeyPressed() {
  GoBack(TopPresentedViewController());
  for (const Pointer& attached : std::vector(AttachedViewControllers())) GoBack(*attached);
}

void GameplayViewController::HideChangeScoreView() { TView().ScoreChangeView().Hide(); }

void GameplayViewController::OnMatchEnded() {
  HideScores();
  TView().ScoresView().HideForfeit();
  _forfeitCallback = nullptr;
  HideChangeScoreView();
  TView().Expressions.OnVictoryAnimation();
  DismissPresentedViewController(true);
}

void GameplayViewController::ShowEmoji(int32_t publicId, const std::string& emojiId, int32_t, int32_t) {
  if (_matchHandler->MatchEnded() && _matchHandler->VictoryAnimationCompleted())
    _matchHandler->ShowEmojiOnMatchEnd(publicId, emojiId);
  else
    TView().Expressions.ShowEmoji(publicId, emojiId);
}
void GameplayViewController::ShowSpeech(int32_t publicId, const std::string& emojiId, int32_t, int32_t) {
  if (_matchHandler->MatchEnded() && _matchHandler->VictoryAnimationCompleted())
    _matchHandler->ShowSpeechOnMatchEnd(publicId, emojiId);
  else
    TView().Expressions.ShowSpeech(publicId, emojiId);
}

}  // namespace presentation
