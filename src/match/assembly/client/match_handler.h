#pragma once

#include "match/assembly/client/client_match.h"
#include "match/assembly/client/end_match_controller.h"
#include "match/assembly/client/gameplay_handler.h"
#include "match/assembly/client/i_post_match_refresh.h"
#include "match/assembly/client/match_analytics.h"
#include "match/assembly/client/match_navigation.h"
#include "match/assembly/client/match_reward_handler.h"
#include "match/assembly/client/match_screen.h"

namespace match {

// Leads a client's match from the moment it is built until the player leaves its result: starts it when the
// server does, keeps the screens in step with the connection, and takes the result to the rewards and to the
// screen of the match's end.
class MatchHandler final : public core::Object, public IMatchHandler {
 public:
  static constexpr int32_t MaximumConnectionRetries = 5;
  static constexpr float ReconnectDelayTimeInSeconds = 4;

  struct Dependencies {
    std::shared_ptr<IMatchScreen> Screen;
    std::shared_ptr<IEndMatchController> EndMatch;
    std::shared_ptr<IMatchNavigation> Navigation;
    std::shared_ptr<IMatchRewardHandler> Rewards = std::make_shared<NullMatchRewardHandler>();
    std::shared_ptr<IPostMatchRefresh> Refresh = std::make_shared<NullPostMatchRefresh>();
    std::shared_ptr<IMatchAnalytics> Analytics = std::make_shared<NullMatchAnalytics>();
    std::string PerformanceMarker;  // if empty, that of the ClientMatch is used
  };
  // Must be created before the client says that it is ready for the match.
  MatchHandler(std::shared_ptr<ClientMatch> match, Dependencies surroundings);

  ClientMatch& Match() const { return *_match; }

  void OnApplicationPause(bool pause) override;
  void Destroy() override;
  bool VictoryAnimationCompleted() const override {
    return _surroundings.EndMatch->VictoryAnimationCompleted();
  }
  bool MatchEnded() const override { return _matchEnded; }
  void SetRewardHandler(std::shared_ptr<IMatchRewardHandler> rewardHandler) override {
    _surroundings.Rewards = std::move(rewardHandler);
  }
  void ShowEmojiOnMatchEnd(int32_t gameId, const std::string& emojiId) override {
    _surroundings.EndMatch->ShowEmoji(gameId, emojiId);
  }
  void ShowSpeechOnMatchEnd(int32_t gameId, const std::string& speechId) override {
    _surroundings.EndMatch->ShowSpeech(gameId, speechId);
  }

 private:
  void OnStartMatch(const StartGameMessage& message);
  void OnMatchEnded(const MatchEndedMessage& message);
  void OnUnableToReconnect() { Cancel(); }
  void OnCancelled();
  void OnReconnected();
  void OnConnectError();
  void OnDisconnect();
  void OnError() { StopMarker(); }

  void Cancel();
  void ReconnectLater();
  void CleanupClientCallbacks();
  void ReportWaitTimes();
  void SendRecordedEvents();
  void StartMarker() { _surroundings.Analytics->StartMarker(_surroundings.PerformanceMarker); }
  void StopMarker() { _surroundings.Analytics->StopMarker(_surroundings.PerformanceMarker); }

  const std::shared_ptr<ClientMatch> _match;
  Dependencies _surroundings;
  bool _isRecording = true, _matchEnded = false, _destroyed = false;
};

}  // namespace match
