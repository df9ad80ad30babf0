#pragma once

#include "metagame/caches/player_cache.h"
#include "metagame/model/leagues/ranking_entry.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// The best players of all, and those around the local player. With a `characterId`, they are ranked by what
// they have won with that character. Unreadable rows are left out.
class MetagameRankingClient {
 public:
  using PlayerCache = std::shared_ptr<const IMetagamePlayerCacheReadonly>;

  MetagameRankingClient(std::shared_ptr<net::IMetagameClientQueue> queue, PlayerCache playerCache)
      : _queue(std::move(queue)), _playerCache(std::move(playerCache)) {}

  core::Task<LeaderboardData> GetGlobalRanking(RankingType type, std::string characterId = {},
                                               core::CancelToken token = {});
  core::Task<LeaderboardData> GetGlobalRankingAroundPlayer(RankingType type, std::string characterId = {},
                                                           core::CancelToken token = {});

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const PlayerCache _playerCache;
};

// Like MetagameRankingClient, but for the player's region.
class MetagameLeaderboardClient {
 public:
  using PlayerCache = MetagameRankingClient::PlayerCache;

  MetagameLeaderboardClient(std::shared_ptr<net::IMetagameClientQueue> queue, PlayerCache playerCache)
      : _queue(std::move(queue)), _playerCache(std::move(playerCache)) {}

  core::Task<LeaderboardData> GetLeaderboard(std::string characterId = {}, core::CancelToken token = {});

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const PlayerCache _playerCache;
};

}  // namespace metagame
