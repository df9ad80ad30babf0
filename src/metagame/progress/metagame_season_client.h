#pragma once

#include "metagame/caches/reward_claimer.h"
#include "metagame/progress/metagame_season_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

class MetagameTokensConfig;

// Loads the seasons and claims their rewards. The cache shows these as claimed before the back end answers.
class MetagameSeasonClient final {
 public:
  using Season = std::shared_ptr<PlayerSeason>;

  struct Services {
    std::shared_ptr<net::IMetagameClientQueue> queue;
    std::shared_ptr<const MetagamePlayerCache> player;
    std::shared_ptr<MetagameSeasonCache> seasons;
    std::shared_ptr<const IPlayerTokensCache> tokens;
    std::shared_ptr<const MetagameTokensConfig> tokensConfig;
    std::shared_ptr<const IRewardClaimer> rewards;
  };
  explicit MetagameSeasonClient(Services services) : _services(std::move(services)) {}

  core::Task<> UpdateSeasons();
  static core::Task<> Update(std::shared_ptr<net::IMetagameClientQueue> queue,
                             std::shared_ptr<const MetagamePlayerCache> player,
                             std::shared_ptr<MetagameSeasonCache> seasons);
  void RefreshSeason();  // no-op unless the season has ended

  // Claim a track's next reward. If there is none, nothing is sent.
  core::Task<ClaimedReward> ClaimNextFreeMilestone(Season season);
  core::Task<ClaimedReward> ClaimNextPremiumMilestone(Season season);
  core::Task<ClaimedReward> ClaimNextExtraMilestone(Season season);
  core::Task<> SkipPendingMilestones(Season season);

 private:
  core::Task<ClaimedReward> ClaimNextMilestone(std::string seasonId, std::string_view track,
                                               PackReward reward);

  const Services _services;
};

}  // namespace metagame
