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

// Who challenges, or is challenged.
struct BattleTeamMemberInfo {
  std::string PublicId, ProviderUserId, Name, ImageUrl;
  bool IsPlayer = false;  // the local one
};

// A friends' match to which both must say yes.
struct BattleRequestInfo {
  std::string MatchId;
  int32_t LevelCap = 0;  // of cards
  std::string TourId;
  bool AllowAllStrings = false;  // else all play with the simplest
  BattleTeamMemberInfo TeamA, TeamB;
  std::vector<std::string> Joined;  // public ids

  const BattleTeamMemberInfo& PlayerTeam() const { return TeamA.IsPlayer ? TeamA : TeamB; }
  const BattleTeamMemberInfo& OpponentTeam() const { return TeamA.IsPlayer ? TeamB : TeamA; }
  bool HasMember(std::string_view publicId) const {
    return TeamA.PublicId == publicId || TeamB.PublicId == publicId;
  }
  void AddPlayerOnBattle(const std::string& playerId);  // once
};

// The player's open challenges, the oldest first.
class MetagameBattlesRequestCache final : public MetagameCache<MetagameBattlesRequestCache> {
 public:
  explicit MetagameBattlesRequestCache(std::shared_ptr<const IMetagamePlayerCacheReadonly> player)
      : _player(std::move(player)) {}

  const std::vector<BattleRequestInfo>& GetRequests() const { return _battleRequests; }
  std::vector<BattleRequestInfo> GetWaitingBattles() const;  // for the opponent only
  bool HasRequestsWaiting() const { return !_battleRequests.empty(); }

  void UpdateCache(const json::Value& player);  // all, from the player's data
  BattleRequestInfo AddRequest(const json::Value& request);
  void UpdateRequest(std::string_view matchId);  // the player has joined
  // The first that fits; none when there is none.
  std::optional<BattleRequestInfo> RemoveRequest(std::string_view matchId);
  std::optional<BattleRequestInfo> RemoveRequestByCancellerId(std::string_view cancellerId);
  void RemoveRequestByMatchData(const match::MatchmakingData& match);  // all between its two players

 private:
  template <class Test>
  std::optional<BattleRequestInfo> RemoveFirst(Test test);

  const std::shared_ptr<const IMetagamePlayerCacheReadonly> _player;
  std::vector<BattleRequestInfo> _battleRequests;
};

}  // namespace metagame
