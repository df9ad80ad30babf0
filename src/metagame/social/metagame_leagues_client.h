#pragma once

#include "metagame/clubs/league_points_client.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/social/metagame_player_league_cache.h"

namespace metagame {

// What players ask about their weekly league.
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

  // The ranking as it was read last, unless `invalidate` asks for a new one. The time-out is in seconds.
  core::Task<LeagueRanking> GetTopnLeague(std::optional<int32_t> timeout = std::nullopt,
                                          bool invalidate = false);

  // From a league that is over to the next. What it earned him waits among his bags, too.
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
