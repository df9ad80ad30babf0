#pragma once

#include "metagame/matches/match_handler_base.h"

// Who takes over the result, by kind of match.
namespace metagame {

enum class Tutorials : int32_t;

class TourMatchRewardHandler final : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

 private:
  void TakeOver(const match::MatchEndedMessage& message) override;
};

class TournamentMatchRewardHandler final : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

 private:
  void TakeOver(const match::MatchEndedMessage& message) override;
};

class BlitzMatchRewardHandler final : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

 private:
  void TakeOver(const match::MatchEndedMessage& message) override;
};

class ClubSlamMatchRewardHandler final : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

 private:
  void TakeOver(const match::MatchEndedMessage& message) override;
};

// Guided matches of new players. Their bag is the player's whoever has won.
class MatchRewardHandler : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

 protected:
  void TakeOver(const match::MatchEndedMessage& message) override;
  void TakeBagOf(Tutorials tutorial) const;
};
// The first against the coach, then a whole one.
class OnboardShortMatchRewardHandler final : public MatchRewardHandler {
 public:
  using MatchRewardHandler::MatchRewardHandler;

 private:
  void TakeOver(const match::MatchEndedMessage& message) override;
};
class OnboardFullMatchRewardHandler final : public MatchRewardHandler {
 public:
  using MatchRewardHandler::MatchRewardHandler;

 private:
  void TakeOver(const match::MatchEndedMessage& message) override;
};

// Matches among friends, of parties and with bosses: they are only reported.
class NoRewardsMatchRewardHandler final : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

 private:
  void TakeOver(const match::MatchEndedMessage& message) override { ReportFinished(message); }
};

}  // namespace metagame
