#pragma once

#include "metagame/clubs/club_league.h"
#include "metagame/clubs/league_points_client.h"
#include "metagame/inventory/metagame_bag_cache.h"

namespace metagame {

// Requests about the league of the player's club.
class MetagameClubLeagueClient final : public ILeaguePointsInfoCache {
 public:
  MetagameClubLeagueClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                           std::shared_ptr<MetagameClubLeagueCache> clubLeagueCache,
                           std::shared_ptr<MetagameBagCache> bagCache,
                           std::shared_ptr<const MetagameTourConfigs> tourConfig,
                           std::shared_ptr<const MetagameClubSlamConfig> clubSlamConfig)
      : _queue(std::move(queue)),
        _clubLeagueCache(std::move(clubLeagueCache)),
        _bagCache(std::move(bagCache)),
        _points(_queue, "metagame.clubLeagueHandler.getClubLeaguePointsData", std::move(tourConfig),
                std::move(clubSlamConfig)) {}

  // Whether a cycle has ended, and its result. The bags are also added to the player's bag cache.
  struct CycleStatus {
    std::vector<MetagameMatchBag> PendingBags;
    ClubLeagueCycleStatus Status;
  };
  core::Task<CycleStatus> GetCycleStatus();
  core::Task<std::vector<ClubMemberRank>> GetLeagueContributions(std::string clubId);
  // Returns the ranking of the club's division. If the player's own club is listed, this updates its rank in
  // the cache. `ownClubId` is empty if the player is in none.
  core::Task<std::vector<ClubLeagueRank>> GetLeagueLeaderboard(std::string clubId, std::string ownClubId);

  core::Task<LeaguePointsTables> GetMatchInfo() override { return _points.GetMatchInfo(); }

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagameClubLeagueCache> _clubLeagueCache;
  const std::shared_ptr<MetagameBagCache> _bagCache;
  LeaguePointsClient _points;
};

}  // namespace metagame
