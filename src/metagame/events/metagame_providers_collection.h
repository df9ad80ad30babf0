#pragma once

#include "metagame/caches/reward_claimer.h"
#include "metagame/tower/tower_of_fortune_provider.h"
#include "net/metagame/request_lanes.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

// Parts of the metagame that manage their own state and requests.
class MetagameProvidersCollection {
 public:
  using Configuration = std::shared_ptr<const configuration::IRuntimeConfiguration>;

  // The tower orders and repeats its requests by itself, so `queue` should send them at once.
  MetagameProvidersCollection(std::shared_ptr<net::IMetagameClientQueue> queue, Configuration configuration,
                              decltype(TowerOfFortuneGame::LuckyCanMachineRetryLimitExceeded) analytics,
                              std::function<void()> restartGame);
  // For programs without a back end.
  MetagameProvidersCollection(Configuration configuration, std::shared_ptr<TowerOfFortuneProvider> tower)
      : TowerOfFortune(std::move(tower)), _configuration(std::move(configuration)) {}

  const std::shared_ptr<TowerOfFortuneProvider> TowerOfFortune;

  bool IsTowerEnabled() const;  // false if operators have switched the tower off
  core::Task<> Update() const;  // called while the game loads, if the tower is enabled; fails like a request
  // Loads the next tower once the last one is over. `now` is in Unix seconds.
  core::Task<> TryToRefresh(int64_t now) const;

  // Returns the prizes, which are credited, unless they are lost to a bomb or by `forceLoseRewards`.
  core::Task<ClaimedReward> FinishTowerOfFortune(std::shared_ptr<const IRewardClaimer> rewards,
                                                 bool forceLoseRewards = false) const;

 private:
  const Configuration _configuration;
  mutable int64_t _refreshedAt = 0;
};

}  // namespace metagame
