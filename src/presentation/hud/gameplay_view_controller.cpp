#include "presentation/hud/gameplay_view_controller.h"

#include "engine/core/routine.h"
#include "presentation/hud/score_change_view.h"

namespace presentation {

namespace {
constexpr float kMatchStartVisualDelay = 2;  // seconds
}

void GameplayViewController::Present() {
  TView().StartRoutine(core::CallAfter(kMatchStartVisualDelay, [this] { _gameplayLoaded = true; }));
}

void GameplayViewController::Destroy() {
  ViewControllerImplementation::Destroy();
  DismissAttachedControllers();
  _matchHandler = std::make_shared<match::NullMatchHandler>();  // whose match holds this screen
}

void GameplayViewController::HideChangeScoreView() { TView().ScoreChangeView().Hide(); }

void GameplayViewController::OnMatchEnded() {
  HideScores();
  TView().ScoresView().HideForfeit();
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
