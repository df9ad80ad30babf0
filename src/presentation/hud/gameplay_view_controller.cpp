/*
 * Drives the match screen: it changes the view as the match begins and ends, hands the forfeit
 * click to a callback, and routes emojis and phrases by the phase of the match. The phase isn't
 * stored here but asked of the match handler for each message. Present starts the screen,
 * OnMatchEnded strips it down for the result, and Destroy lets go of the handler last.
 */
#include "presentation/hud/gameplay_view_controller.h"

#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "metagame/caches/view_navigation_cache.h"
#include "presentation/hud/expressions/gameplay_emoji_panel_view_controller.h"
#include "presentation/hud/scores/score_change_view.h"
#include "presentation/input/gesture_recognizer.h"

namespace presentation {

namespace {
constexpr float kMatchStartVisualDelay = 2;  // seconds
}

GameplayViewController::GameplayViewController(
    std::shared_ptr<match::IGameplayAnalytics> analytics,
    std::shared_ptr<metagame::IMetagameViewNavigationCache> viewNavigationCache)
    : ViewControllerImplementation(GameplayView::Create()),
      _analytics(std::move(analytics)),
      _viewNavigationCache(std::move(viewNavigationCache)) {}

void GameplayViewController::Present() {
  // The cache is optional, so a screen without one just isn't recorded as visited.
  if (_viewNavigationCache) _viewNavigationCache->RegisterVisitedView(TView().GetObject().name);
  TView().StartRoutine(
      core::CallAfter(kMatchStartVisualDelay, [self = core::Ref<GameplayViewController>(this)] {
        // The screen may be gone before the delay is over, so the reference is tested before the
        // flag is set.
        if (self) self->_gameplayLoaded = true;
      }));
  TView().ScoresView().PlayEnterAnimation();
}

void GameplayViewController::Destroy() {
  ViewControllerImplementation::Destroy();
  DismissAttachedControllers();
  // Releases the old handler, whose match holds this screen.
  _matchHandler = std::make_shared<match::NullMatchHandler>();
}

void GameplayViewController::SetupForfeitButton(std::function<void()> forfeitCallback) {
  _forfeitCallback = std::move(forfeitCallback);
  TView().ScoresView().SetupForfeitButton([this] { ForfeitButtonClick(); });
}

GameplayEmojiPanelView* GameplayViewController::Chat() const {
  // The cast gives null for controllers with another kind of view, so the first chat panel found
  // is returned.
  for (const Pointer& attached : AttachedViewControllers())
    if (auto* chat = dynamic_cast<GameplayEmojiPanelView*>(attached->View())) return chat;
  return nullptr;
}
bool GameplayViewController::IsChatOpen() const { return Chat() && Chat()->IsPanelActive(); }

void GameplayViewController::OnApplicationBackKeyPressed() {
  GoBack(TopPresentedViewController());
  // Loops over a copy, because going back may dismiss a controller and so change the list.
  for (const Pointer& attached : std::vector(AttachedViewControllers())) GoBack(*attached);
}

void GameplayViewController::HideChangeScoreView() { TView().ScoreChangeView().Hide(); }

void GameplayViewController::OnMatchEnded() {
  // Players with a gamepad need the cursor to choose what comes next.
  GestureRecognizer::SetCursorSuppressed(false);
  HideScores();
  TView().ScoresView().HideForfeit();
  // With the callback gone, a late ForfeitButtonClick does nothing.
  _forfeitCallback = nullptr;
  HideChangeScoreView();
  TView().Expressions.OnVictoryAnimation();
  DismissPresentedViewController(true);
}

bool GameplayViewController::IsOnEndScreen() const {
  return _matchHandler->MatchEnded() && _matchHandler->VictoryAnimationCompleted();
}

void GameplayViewController::Report(const std::string& emojiId, int32_t playerScore,
                                    int32_t opponentScore) const {
  // While the winner celebrates, MatchEnded is true but VictoryAnimationCompleted isn't, which
  // gives "victory". With both true it is "endScreen", and before the end "gameplay".
  const char* location = IsOnEndScreen() ? "endScreen" : _matchHandler->MatchEnded() ? "victory" : "gameplay";
  _analytics->SendEmoji(location, emojiId, playerScore, opponentScore);
}

void GameplayViewController::ShowEmoji(int32_t publicId, const std::string& emojiId, int32_t playerScore,
                                       int32_t opponentScore) {
  // Reported before the branch, so the analytics hear of the emoji whichever screen shows it.
  Report(emojiId, playerScore, opponentScore);
  if (IsOnEndScreen())
    _matchHandler->ShowEmojiOnMatchEnd(publicId, emojiId);
  else
    TView().Expressions.ShowEmoji(publicId, emojiId);
}
void GameplayViewController::ShowSpeech(int32_t publicId, const std::string& emojiId, int32_t playerScore,
                                        int32_t opponentScore) {
  Report(emojiId, playerScore, opponentScore);
  if (IsOnEndScreen())
    _matchHandler->ShowSpeechOnMatchEnd(publicId, emojiId);
  else
    TView().Expressions.ShowSpeech(publicId, emojiId);
}

}  // namespace presentation
