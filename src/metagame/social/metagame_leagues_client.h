#pragma once

#include "metagame/clubs/league_points_client.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/social/metagame_player_league_cache.h"

namespace metagame {

// Requests about the player's weekly league.
class MetagameLeaguesClient final : public ILeaguePointsInfoCache {
 public:
  MetagameLeaguesClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                        std::shared_ptr<MetagamePlayerLeagueCache> leagueCache,
                        std::shared_ptr<MetagameBagCache> bagCache,
                        std::shared_ptr<const MetagameTourConfigs> tourConfig,
                        std::shared_ptr<const MetagameClubSlamConfig> clubSlamConfig)
      : _queue(std::move(queue)),
        _leagueCache(std::move(leagueCache)),
        _bagCache(std::move(bagCache)),
        _points(_queue, "metagame.leagueHandler.getLeaguePointsData", std::move(tourConfig),
                std::move(clubSlamConfig)) {}

  // Returns the last known ranking, or a new one if `invalidate` is set. `timeout` is in seconds.
  core::Task<LeagueRanking> GetTopnLeague(std::optional<int32_t> timeout = std::nullopt,
                                          bool invalidate = false);

  // The change from a league that has ended to the next one. The bags are also added to the player's bag
  // cache.
  struct Change {
    std::vector<MetagameMatchBag> Bags;
    LeagueRanking Ranking;
    PlayerLeagueInfo League;
  };
  core::Task<Change> ChangeLeague();

  core::Task<LeaguePointsTables> GetMatchInfo() override { return _points.GetMatchInfo(); }

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagamePlayerLeagueCache> _leagueCache;
  const std::shared_ptr<MetagameBagCache> _bagCache;
  LeaguePointsClient _points;
};

}  // namespace metagame
