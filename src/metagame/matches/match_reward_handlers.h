#pragma once

#include "metagame/matches/match_handler_base.h"

// One class for each kind of match. After a match, it updates what this device knows of the player: trophies,
// bags, cards and so on. MatchHandlerBase says how.
namespace metagame {

enum class Tutorials : int32_t;

class TourMatchRewardHandler final : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

 private:
  void ApplyResult(const match::MatchEndedMessage& message) override;
};

class TournamentMatchRewardHandler final : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

 private:
  void ApplyResult(const match::MatchEndedMessage& message) override;
};

class BlitzMatchRewardHandler final : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

 private:
  void ApplyResult(const match::MatchEndedMessage& message) override;
};

class ClubSlamMatchRewardHandler final : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

 private:
  void ApplyResult(const match::MatchEndedMessage& message) override;
};

// The guided matches of new players, who keep the bag even if they lose.
class MatchRewardHandler : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

 protected:
  void ApplyResult(const match::MatchEndedMessage& message) override;
  void TakeBagOf(Tutorials tutorial) const;
};
// The first guided match is against the coach, the next one is a whole match.
class OnboardShortMatchRewardHandler final : public MatchRewardHandler {
 public:
  using MatchRewardHandler::MatchRewardHandler;

 private:
  void ApplyResult(const match::MatchEndedMessage& message) override;
};
class OnboardFullMatchRewardHandler final : public MatchRewardHandler {
 public:
  using MatchRewardHandler::MatchRewardHandler;

 private:
  void ApplyResult(const match::MatchEndedMessage& message) override;
};

// Matches with friends, parties and bosses, which bring nothing: they are only reported to analytics.
class NoRewardsMatchRewardHandler final : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

 private:
  void ApplyResult(const match::MatchEndedMessage& message) override { ReportFinished(message); }
};

}  // namespace metagame
