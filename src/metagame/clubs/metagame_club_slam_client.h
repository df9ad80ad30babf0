#pragma once

#include "metagame/clubs/club_league.h"
#include "metagame/clubs/i_metagame_club_slam_client.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/clubs/metagame_club_slam_lineup_cache.h"
#include "metagame/model/rewards/bag_prize.h"
#include "metagame/model/rewards/player_bags.h"
#include "net/metagame/request_lanes.h"

namespace analytics {
class RudaraAnalytics;
}

namespace metagame {

// Requests about the club slam. The caches store the player's choices at once.
class MetagameClubSlamClient final : public IMetagameClubSlamClient {
 public:
  MetagameClubSlamClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                         std::shared_ptr<MetagameClubSlamCache> clubSlamCache,
                         std::shared_ptr<MetagameClubSlamLineupCache> lineupCache,
                         std::shared_ptr<MetagameClubCache> clubCache,
                         std::shared_ptr<analytics::RudaraAnalytics> analytics)
      : _queue(std::move(queue)),
        _clubSlamCache(std::move(clubSlamCache)),
        _lineupCache(std::move(lineupCache)),
        _clubCache(std::move(clubCache)),
        _analytics(std::move(analytics)) {}

  core::Task<> EquipLineup(int32_t position);
  core::Task<> EditLineupCharacter(int32_t position, std::string characterId);
  core::Task<> CreateLineup();
  core::Task<> GetLineups();  // no-op without a club
  void RefreshCycle(bool markPreviousCycleAsSeen) override;

  struct Rewards {
    MetagameMatchBag Bag;
    MetagameBagPrize Prize;
  };
  core::Task<Rewards> ClaimRewards();  // fails with DOZ-403 if there are none
  core::Task<std::vector<ClubMemberRank>> GetContributions(std::string clubId);
  core::Task<ClubSlamRankingData> GetGlobalRankingsData(std::string clubId);

 private:
  core::Task<> RefreshStatus(bool markPreviousCycleAsSeen);

  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagameClubSlamCache> _clubSlamCache;
  const std::shared_ptr<MetagameClubSlamLineupCache> _lineupCache;
  const std::shared_ptr<MetagameClubCache> _clubCache;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;  // may be null
  const std::shared_ptr<bool> _isRefreshing = std::make_shared<bool>(false);
};

}  // namespace metagame
