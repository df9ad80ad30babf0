#pragma once

namespace match {

struct MatchEndedMessage;

// Applies a match's result to what the player owns, before any screen shows it.
class IMatchRewardHandler {
 public:
  virtual ~IMatchRewardHandler() = default;
  virtual void HandleReward(const MatchEndedMessage& message) = 0;
};

class NullMatchRewardHandler final : public IMatchRewardHandler {
 public:
  void HandleReward(const MatchEndedMessage&) override {}
};

}  // namespace match
