#pragma once

#include "metagame/caches/league_points_info_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/social/metagame_player_league_cache.h"
#include "net/metagame/request_lanes.h"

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
        _tourConfig(std::move(tourConfig)),
        _clubSlamConfig(std::move(clubSlamConfig)) {}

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

  core::Task<LeaguePointsTables> GetMatchInfo() override;

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagamePlayerLeagueCache> _leagueCache;
  const std::shared_ptr<MetagameBagCache> _bagCache;
  const std::shared_ptr<const MetagameTourConfigs> _tourConfig;
  const std::shared_ptr<const MetagameClubSlamConfig> _clubSlamConfig;
  const std::shared_ptr<std::optional<LeaguePointsTables>> _points =
      std::make_shared<std::optional<LeaguePointsTables>>();
};

}  // namespace metagame
