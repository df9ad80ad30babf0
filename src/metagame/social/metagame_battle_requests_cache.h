#pragma once

#include "metagame/caches/metagame_cache.h"

namespace json {
class Value;
}
namespace match {
struct MatchmakingData;
}

namespace metagame {

class IMetagamePlayerCacheReadonly;

// A player who challenges or is challenged.
struct BattleTeamMemberInfo {
  std::string PublicId, ProviderUserId, Name, ImageUrl;
  bool IsPlayer = false;  // whether it is the local player
};

// A match between friends, which both must accept.
struct BattleRequestInfo {
  std::string MatchId;
  int32_t LevelCap = 0;  // for cards
  std::string TourId;
  bool AllowAllStrings = false;  // false: both play with the simplest string
  BattleTeamMemberInfo TeamA, TeamB;
  std::vector<std::string> Joined;  // public ids

  const BattleTeamMemberInfo& PlayerTeam() const { return TeamA.IsPlayer ? TeamA : TeamB; }
  const BattleTeamMemberInfo& OpponentTeam() const { return TeamA.IsPlayer ? TeamB : TeamA; }
  bool HasMember(std::string_view publicId) const {
    return TeamA.PublicId == publicId || TeamB.PublicId == publicId;
  }
  void AddPlayerOnBattle(const std::string& playerId);  // no-op if already listed
};

// The player's open challenges, the oldest first.
class MetagameBattlesRequestCache final : public MetagameCache<MetagameBattlesRequestCache> {
 public:
  explicit MetagameBattlesRequestCache(std::shared_ptr<const IMetagamePlayerCacheReadonly> player)
      : _player(std::move(player)) {}

  const std::vector<BattleRequestInfo>& GetRequests() const { return _battleRequests; }
  std::vector<BattleRequestInfo> GetWaitingBattles() const;  // those that wait only for the opponent
  bool HasRequestsWaiting() const { return !_battleRequests.empty(); }

  void UpdateCache(const json::Value& player);  // replaces all, from the player's data
  BattleRequestInfo AddRequest(const json::Value& request);
  void UpdateRequest(std::string_view matchId);  // the player has joined
  // These remove the first request that matches and return it, or nullopt if there is none.
  std::optional<BattleRequestInfo> RemoveRequest(std::string_view matchId);
  std::optional<BattleRequestInfo> RemoveRequestByCancellerId(std::string_view cancellerId);
  void RemoveRequestByMatchData(const match::MatchmakingData& match);  // all between these two players

 private:
  template <class Test>
  std::optional<BattleRequestInfo> RemoveFirst(Test test);

  const std::shared_ptr<const IMetagamePlayerCacheReadonly> _player;
  std::vector<BattleRequestInfo> _battleRequests;
};

}  // namespace metagame
