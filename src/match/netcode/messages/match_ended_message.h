/*
 * Declares the message that carries the results of a finished match, one entry per player keyed by
 * public id, and the goal figures for analytics that can be built from it.
 */
#pragma once

#include "match/netcode/messages/end_match_player_result.h"

namespace match {

// Both players' goals, for the analytics of a finished match.
struct FootballMatchFinishedParameters {
  bool IsFootballMatch = false;
  int32_t PlayerGoalsScored = 0, PlayerGoalPoints = 0;
  int32_t OpponentGoalsScored = 0, OpponentGoalPoints = 0;
};

struct MatchEndedMessage final : IGameplayMessage {
  MatchEndedMessage() = default;
  explicit MatchEndedMessage(std::vector<EndMatchPlayerResult> results);

  core::OrderedMap<std::string, EndMatchPlayerResult> Result;  // by public id

  void Serialize(INetworkWriter& writer) const override;
  void Deserialize(INetworkReader& reader) override;

  std::string ToString() const;  // for logs
  // The caller says which id is the player's and which the opponent's, since the keys of Result
  // don't tell the two roles apart.
  FootballMatchFinishedParameters BuildFootballMatchFinishedParameters(bool isFootballMatch,
                                                                       std::string_view playerId,
                                                                       std::string_view opponentId) const;
};

}  // namespace match
