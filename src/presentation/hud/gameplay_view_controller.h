/*
 * Joins the match's systems to the screen: their calls for messages, scores and emojis arrive
 * through the interfaces and go on to the view or one of its parts. What concerns the match
 * itself, such as pausing and dismissal, goes to the match handler instead. A null handler stands
 * in until SetMatchHandler is called, and again after Destroy, so these calls need no test.
 */
#pragma once

#include "match/assembly/client/gameplay_handler.h"
#include "presentation/hud/gameplay_view.h"
#include "presentation/hud/i_gameplay_view_controller.h"
#include "ui/framework/view_controller.h"

namespace match {
class IGameplayAnalytics;
}
namespace metagame {
class IMetagameViewNavigationCache;
}

namespace presentation {

class GameplayEmojiPanelView;

// Controls the screen over a match, from the match's first moment to the result.
class GameplayViewController : public ui::ViewControllerImplementation<GameplayView>,
                               public IGameplayViewController,
                               public IGameplayMessageInterface,
                               public IGameplayScoresInterface {
 public:
  GameplayViewController(
      std::shared_ptr<match::IGameplayAnalytics> analytics,
      std::shared_ptr<metagame::IMetagameViewNavigationCache> viewNavigationCache);  // may be null

  // The handler must not be null, because it is used without a check. To detach a match, set a
  // NullMatchHandler, as Destroy does.
  void SetMatchHandler(std::shared_ptr<match::IMatchHandler> matchHandler) {
    _matchHandler = std::move(matchHandler);
  }
  void SetupForfeitButton(std::function<void()> forfeitCallback);
  // Does nothing before SetupForfeitButton and after OnMatchEnded, when the callback is empty.
  void ForfeitButtonClick() const {
    if (_forfeitCallback) _forfeitCallback();
  }
  void Destroy() override;
  // The scores view also serves as the stamina view, so both live and die together.
  IStaminaView& GetStaminaView() const { return TView().ScoresView(); }
  void OnMatchEnded();
  void OnApplicationBackKeyPressed() override;
  GameplayEmojiPanelView* Chat() const;  // null if this match has no chat, as in replays
  bool IsChatOpen() const;

  bool GameplayLoaded() const override { return _gameplayLoaded; }
  void ShowEmoji(int32_t publicId, const std::string& emojiId, int32_t playerScore,
                 int32_t opponentScore) override;
  void ShowSpeech(int32_t publicId, const std::string& emojiId, int32_t playerScore,
                  int32_t opponentScore) override;
  // The interface demands this method, but this screen ignores the call.
  void UpdateEnergyDrinkAmount(bool, int32_t) override {}

  // The flag is dropped, so the message is the same for both sides.
  void Show2ndServeMessage(bool) override { TView().ScoresView().Show2ndServeMessage(); }
  void ShowMatchPointMessage(bool fromPlayer) override {
    TView().ScoresView().ShowMatchPointMessage(fromPlayer);
  }
  void ShowDeuceMessage() override { TView().ScoresView().ShowDeuceMessage(); }
  // Takes away just the equipment names; the scores have their own HideScores.
  void HideHuds() override { TView().ScoresView().HideEquipmentNames(); }

  void ShowScores() override { TView().ScoresView().ShowScores(); }
  void HideScores() override { TView().ScoresView().HideScores(); }
  void SetService(bool isHome) override { TView().ScoresView().SetService(isHome); }
  // Goes through the view rather than straight to ScoresView, because the view holds the band's
  // score back while a new score is being announced.
  void SetupScore(const std::string& homeScore, const std::string& visitorScore) override {
    TView().SetupScore(homeScore, visitorScore);
  }
  void SetupHomeScore(const std::string& homeScore, const std::string& visitorScore,
                      bool isFootballGoal) override {
    TView().SetupHomeScore(homeScore, visitorScore, isFootballGoal);
  }
  void SetupOpponentScore(const std::string& homeScore, const std::string& visitorScore,
                          bool isFootballGoal) override {
    TView().SetupOpponentScore(homeScore, visitorScore, isFootballGoal);
  }
  void HideChangeScoreView() override;

 protected:
  void Present() override;
  void Dismiss() override { _matchHandler->Destroy(); }
  void OnApplicationPause(bool pause) override { _matchHandler->OnApplicationPause(pause); }

 private:
  // True once the winner has celebrated. From then on the end screen, not this one, shows players' emojis and
  // phrases.
  bool IsOnEndScreen() const;
  // Sends the emoji or phrase to the analytics together with the phase of the match in which it
  // came.
  void Report(const std::string& emojiId, int32_t playerScore, int32_t opponentScore) const;

  const std::shared_ptr<match::IGameplayAnalytics> _analytics;
  const std::shared_ptr<metagame::IMetagameViewNavigationCache> _viewNavigationCache;
  std::shared_ptr<match::IMatchHandler> _matchHandler = std::make_shared<match::NullMatchHandler>();
  std::function<void()> _forfeitCallback;
  // Set by Present's delayed routine and not cleared afterwards.
  bool _gameplayLoaded = false;
};

}  // namespace presentation
