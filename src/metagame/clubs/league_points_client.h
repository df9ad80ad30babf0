/*
 * Fetches the league's point tables through the request queue and keeps the first answer it can
 * read, so that later calls return it without a request. GetMatchInfo fails if the answer lacks
 * the tables, and the next call then asks again.
 */
#pragma once

#include "metagame/caches/league_points_info_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Asks once for the points that a league's matches give.
class LeaguePointsClient final : public ILeaguePointsInfoCache {
 public:
  LeaguePointsClient(std::shared_ptr<net::IMetagameClientQueue> queue, std::string route,
                     std::shared_ptr<const MetagameTourConfigs> tourConfig,
                     std::shared_ptr<const MetagameClubSlamConfig> clubSlamConfig)
      : _queue(std::move(queue)),
        _route(std::move(route)),
        _tourConfig(std::move(tourConfig)),
        _clubSlamConfig(std::move(clubSlamConfig)) {}

  core::Task<LeaguePointsTables> GetMatchInfo() override;

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::string _route;
  const std::shared_ptr<const MetagameTourConfigs> _tourConfig;
  const std::shared_ptr<const MetagameClubSlamConfig> _clubSlamConfig;
  // Held by pointer so that a running GetMatchInfo can still fill it after this object is gone.
  // Empty until an answer has been read.
  const std::shared_ptr<std::optional<LeaguePointsTables>> _known =
      std::make_shared<std::optional<LeaguePointsTables>>();
};

}  // namespace metagame
