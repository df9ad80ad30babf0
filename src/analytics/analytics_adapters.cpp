/*
 * Turns match data into calls on the shared analytics object. At the start of a match, its type
 * decides which kind of match memory is set; at the end, the result message is split into the
 * local player's and the opponent's side and reported as won or lost.
 */
#include "analytics/analytics_adapters.h"

#include "engine/core/fields.h"
#include "match/model/match_type.h"

namespace analytics {

// Needs a match: _match and the opponent's profile are read at once, without a null check. Only
// the last branch uses tourNumber, and only tournaments use isTryAgain.
void MatchReports::StartMatch(int32_t tourNumber, bool isTryAgain) {
  namespace Type = match::MatchType;
  const std::string_view type = Type::GetNormalizedMatchType(_match->MatchType);
  const std::string &id = _match->MatchId, &region = _match->Region, &opponent = Opponent().PlayerId;
  if (Type::IsFriendMatch(type))
    _analytics->SetFriendMatchMemory(_match->TourId, -1, id, region, _localPlayer, opponent);
  else if (Type::IsTournamentMatch(type))
    _analytics->SetTournamentMatchMemory(id, region, _localPlayer, opponent, isTryAgain);
  else if (Type::IsClubSlamMatch(type))
    _analytics->SetClubSlamMatchMemory(id, region, _localPlayer, opponent);
  else if (Type::IsPartyMatch(type))
    _analytics->SetPartyMatchMemory(id, region, _localPlayer, opponent);
  else if (type == Type::MatchTypeBossMode)
    _analytics->SetBossModeMatchMemory(id, region, _localPlayer, opponent);
  else
    _analytics->SetMatchMemory(tourNumber, id, region, _localPlayer, opponent);
}

// Writes values by rally number as JSON; empty if there are none.
template <class ByRally>
static std::string TextOf(const ByRally& byRally) {
  return byRally.empty() ? std::string() : json::Write(json::From(byRally));
}

void ReportFinishedMatch(const match::MatchData& match, std::string_view localPlayer,
                         const match::MatchEndedMessage& message,
                         const std::function<void(const FinishedMatch& finished, bool hasWon)>& report) {
  // If localPlayer is not the first player's id, the second player counts as the own side.
  const bool isFirst = match.P1.PlayerId == localPlayer;
  const match::PlayerGameplayProfile &own = isFirst ? match.P1 : match.P2,
                                     &other = isFirst ? match.P2 : match.P1;
  const auto player = message.Result.find(own.PlayerId), opponent = message.Result.find(other.PlayerId);
  // Both results are needed from here on, so a message that lacks one ends the call before
  // `report` runs.
  if (player == message.Result.end() || opponent == message.Result.end()) return;
  const match::FootballMatchFinishedParameters football = message.BuildFootballMatchFinishedParameters(
      match.FootballGameplay.has_value(), player->first, opponent->first);
  const match::SignatureMoveMatchStats& move = player->second.SignatureMoveMatchStats;
  const std::string winners = TextOf(move.RallyResult), states = TextOf(move.RallyTrigger);
  // Football points to a local variable, so `report` may use it only until it returns.
  report({.Player = own,
          .Opponent = other,
          .PlayerResult = player->second,
          .OpponentResult = opponent->second,
          .Football = &football,
          .PointWinners = winners,
          .SignatureMoveStates = states},
         player->second.WonAgainst(opponent->second));
}

void MatchReports::HandleReward(const match::MatchEndedMessage& message) {
  // Replays have no match and therefore no reward to report.
  if (!_match) return;
  ReportFinishedMatch(*_match, _localPlayer, message, [&](const FinishedMatch& finished, bool hasWon) {
    hasWon ? _analytics->WonMatch(finished) : _analytics->LostMatch(finished);
  });
}

}  // namespace analytics
