/*
 * Keeps the open matches between the local player and friends. UpdateCache rebuilds the list by
 * passing each request to AddRequest, which checks it, marks the local player's side and replaces
 * an older request with the same id. Later events add the local player to a request or remove
 * requests by match, by player or by pair of players. None of these methods notifies observers
 * itself.
 */
#include "metagame/social/metagame_battle_requests_cache.h"

#include "engine/core/fields.h"
#include "match/assembly/matchmaking/matchmaking_data.h"
#include "metagame/caches/player_cache.h"
#include "platform/modules/logger.h"

namespace metagame {
// The request as it arrives, with teams as lists. AddRequest keeps only the first member of each.
struct BattleRequestRow {
  std::string friendMatchId, tourId;
  int32_t levelCap = 0;
  bool allowAllStrings = false;
  std::vector<std::string> joined;
  std::vector<BattleTeamMemberInfo> teamA, teamB;
};
}  // namespace metagame

using json::Optional;

FIELDS(metagame::BattleTeamMemberInfo, {"publicId", &R::PublicId, Optional},
       {"providerUserId", &R::ProviderUserId, Optional}, {"name", &R::Name, Optional},
       {"providerUserPicURL", &R::ImageUrl, Optional})
FIELDS(metagame::BattleRequestRow, {"friendMatchId", &R::friendMatchId, Optional}, {"levelCap", &R::levelCap},
       {"tourId", &R::tourId, Optional}, {"allowAllStrings", &R::allowAllStrings}, {"joined", &R::joined},
       {"teamA", &R::teamA}, {"teamB", &R::teamB})

namespace metagame {

void BattleRequestInfo::AddPlayerOnBattle(const std::string& playerId) {
  // A repeated id is logged rather than thrown, so the request stays usable.
  if (std::ranges::count(Joined, playerId))
    platform::Logger::LogError("Player already joined battle: {playerId}", {playerId});
  else
    Joined.push_back(playerId);
}

std::vector<BattleRequestInfo> MetagameBattlesRequestCache::GetWaitingBattles() const {
  std::vector<BattleRequestInfo> waiting;
  std::ranges::copy_if(_battleRequests, std::back_inserter(waiting), [&](const BattleRequestInfo& request) {
    // Only the local player's own joining is tested here, not the opponent's.
    return std::ranges::count(request.Joined, _player->PublicId()) > 0;
  });
  return waiting;
}

void MetagameBattlesRequestCache::UpdateCache(const json::Value& player) {
  // Cleared first, so player data without a friendMatches array leaves no requests.
  _battleRequests.clear();
  if (const json::Value& requests = player["friendMatches"]; requests.IsArray())
    for (const json::Value& request : requests.Items()) AddRequest(request);
}

BattleRequestInfo MetagameBattlesRequestCache::AddRequest(const json::Value& request) {
  const auto row = json::Read<BattleRequestRow>(request, json::Complete, "friends' match");
  // Must precede the [0] accesses below, and throws before the list has been changed.
  if (row.teamA.empty() || row.teamB.empty()) throw core::Format("a friends' match has no opponents");
  BattleRequestInfo info{.MatchId = row.friendMatchId,
                         .LevelCap = row.levelCap,
                         .TourId = row.tourId,
                         .AllowAllStrings = row.allowAllStrings,
                         .TeamA = row.teamA[0],
                         .TeamB = row.teamB[0]};
  // Goes through pointers so that the flags are set in info itself, not in copies. If neither id
  // is the local player's, PlayerTeam() falls back to TeamB.
  for (BattleTeamMemberInfo* member : {&info.TeamA, &info.TeamB})
    member->IsPlayer = member->PublicId == _player->PublicId();
  for (const std::string& id : row.joined) info.AddPlayerOnBattle(id);
  // The new version goes to the end of the list: with a and b stored, a second a gives b, a.
  RemoveRequest(info.MatchId);  // the request arrives again once the friend has joined
  return _battleRequests.emplace_back(std::move(info));
}

void MetagameBattlesRequestCache::UpdateRequest(std::string_view matchId) {
  const auto found = std::ranges::find(_battleRequests, matchId, &BattleRequestInfo::MatchId);
  // An unknown match id is ignored.
  if (found != _battleRequests.end()) found->Joined.push_back(_player->PublicId());
}

template <class Test>
std::optional<BattleRequestInfo> MetagameBattlesRequestCache::RemoveFirst(Test test) {
  const auto found = std::ranges::find_if(_battleRequests, test);
  if (found == _battleRequests.end()) return std::nullopt;
  // Moved out before the erase, which destroys the element or overwrites it with its successor.
  BattleRequestInfo removed = std::move(*found);
  _battleRequests.erase(found);
  return removed;
}

std::optional<BattleRequestInfo> MetagameBattlesRequestCache::RemoveRequest(std::string_view matchId) {
  return RemoveFirst([&](const BattleRequestInfo& request) { return request.MatchId == matchId; });
}

std::optional<BattleRequestInfo> MetagameBattlesRequestCache::RemoveRequestByCancellerId(
    std::string_view cancellerId) {
  // Either side may be the canceller. If several requests involve that player, only the first in
  // the list goes.
  return RemoveFirst([&](const BattleRequestInfo& request) { return request.HasMember(cancellerId); });
}

void MetagameBattlesRequestCache::RemoveRequestByMatchData(const match::MatchmakingData& match) {
  std::erase_if(_battleRequests, [&](const BattleRequestInfo& request) {
    // HasMember looks at both teams, so it doesn't matter which of the two players is P1.
    return request.HasMember(match.Match.P1.PlayerId) && request.HasMember(match.Match.P2.PlayerId);
  });
}

}  // namespace metagame
