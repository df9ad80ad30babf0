#pragma once

#include "match/assembly/client/match_handler.h"

namespace match {

// Leads a guided match from its start to its result. It has no connection to lose and no way out before the
// end.
class OnboardMatchHandler final : public core::Object, public IMatchHandler {
 public:
  OnboardMatchHandler(std::shared_ptr<ClientMatch> match, MatchHandler::Dependencies surroundings);

  void OnApplicationPause(bool) override {}
  void Destroy() override;
  bool VictoryAnimationCompleted() const override { return true; }
  bool MatchEnded() const override { return false; }
  void SetRewardHandler(std::shared_ptr<IMatchRewardHandler> rewardHandler) override {
    _surroundings.Rewards = std::move(rewardHandler);
  }
  void ShowEmojiOnMatchEnd(int32_t, const std::string&) override {}
  void ShowSpeechOnMatchEnd(int32_t, const std::string&) override {}

 private:
  void OnStartMatch();
  void OnMatchEnded(const MatchEndedMessage& message);

  const std::shared_ptr<ClientMatch> _match;
  MatchHandler::Dependencies _surroundings;
  bool _destroyed = false;
};

}  // namespace match
