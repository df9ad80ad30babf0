#include "analytics/analytics_adapters.h"

#include "match/model/match_type.h"

namespace analytics {

void MatchReports::StartMatch(int32_t tourNumber) {
  namespace Type = match::MatchType;
  const std::string_view type = Type::GetNormalizedMatchType(_match->MatchType);
  const std::string &id = _match->MatchId, &region = _match->Region, &opponent = Opponent().PlayerId;
  if (Type::IsFriendMatch(type)) {
    _analytics->SetFriendMatchMemory(_match->TourId, -1, id, region, _localPlayer, opponent);
    _analytics->StartFriendMatchEvent(_match->TourId, id, Player(), Opponent());
    return;
  }
  if (Type::IsTournamentMatch(type))
    _analytics->SetTournamentMatchMemory(id, region, _localPlayer, opponent, false);
  else if (Type::IsClubSlamMatch(type))
    _analytics->SetClubSlamMatchMemory(id, region, _localPlayer, opponent);
  else if (Type::IsPartyMatch(type))
    _analytics->SetPartyMatchMemory(id, region, _localPlayer, opponent);
  else if (type == Type::MatchTypeBossMode)
    _analytics->SetBossModeMatchMemory(id, region, _localPlayer, opponent);
  else
    _analytics->SetMatchMemory(tourNumber, id, region, _localPlayer, opponent);
  _analytics->StartMatchEvent(tourNumber, id, Player(), Opponent());
}

void MatchReports::HandleReward(const match::MatchEndedMessage& message) {
  if (!_match) return;
  const auto player = message.Result.find(Player().PlayerId),
             opponent = message.Result.find(Opponent().PlayerId);
  if (player == message.Result.end() || opponent == message.Result.end()) return;
  const match::FootballMatchFinishedParameters football = message.BuildFootballMatchFinishedParameters(
      _match->FootballGameplay.has_value(), player->first, opponent->first);
  const FinishedMatch finished{.Player = Player(),
                               .Opponent = Opponent(),
                               .PlayerResult = player->second,
                               .OpponentResult = opponent->second,
                               .Football = football.IsFootballMatch ? &football : nullptr};
  if (player->second.WonAgainst(opponent->second))
    _analytics->WonMatch(finished);
  else
    _analytics->LostMatch(finished);
}

}  // namespace analytics
