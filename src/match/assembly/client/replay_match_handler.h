/*
 * Lets a replay be driven through the same interface as a match that is really played, and names
 * what it needs from its screen. Calls that mean nothing to a viewer, such as those for pausing,
 * rewards and emojis, have empty overrides.
 */
#pragma once

#include "match/assembly/client/client_match.h"
#include "match/assembly/client/gameplay_handler.h"

namespace match {

// A shared_ptr and a reference get by with incomplete types, so users of this header don't depend
// on these definitions.
class IReplayAnalytics;
struct ReplayMatchEndedMessage;

// What a replay asks of the screens around it.
class IReplayScreen {
 public:
  virtual ~IReplayScreen() = default;
  virtual void OnStarted() = 0;
  virtual void OnEnded(const ReplayMatchEndedMessage& result) = 0;
};

// Leads a replay of a match. The result changes nothing for the viewer.
class ReplayMatchHandler final : public core::Object, public IMatchHandler {
 public:
  ReplayMatchHandler(std::shared_ptr<ClientMatch> match, core::Ref<IReplayScreen> screen,
                     std::shared_ptr<IReplayAnalytics> analytics);

  ClientMatch& Match() const { return *_match; }

  void OnApplicationPause(bool) override {}
  void Destroy() override;
  // There is nothing to wait for, so a caller that waits for this goes on at once.
  bool VictoryAnimationCompleted() const override { return true; }
  bool MatchEnded() const override { return _matchEnded; }
  void SetRewardHandler(std::shared_ptr<IMatchRewardHandler>) override {}
  void ShowEmojiOnMatchEnd(int32_t, const std::string&) override {}
  void ShowSpeechOnMatchEnd(int32_t, const std::string&) override {}

 private:
  void OnStartMatch();
  void OnMatchEnded(const ReplayMatchEndedMessage& message);
  void StopMarker();

  const std::shared_ptr<ClientMatch> _match;
  const core::Ref<IReplayScreen> _screen;
  const std::shared_ptr<IReplayAnalytics> _analytics;
  bool _isMeasured = false, _matchEnded = false;
};

}  // namespace match
