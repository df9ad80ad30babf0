#pragma once

#include "metagame/matches/match_handler_base.h"

// Who takes over the result, by kind of match.
namespace metagame {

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

// The first matches against the coach and his pupil.
class MatchRewardHandler final : public MatchHandlerBase {
 public:
  using MatchHandlerBase::MatchHandlerBase;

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
