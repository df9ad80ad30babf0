#pragma once

#include "metagame/caches/reward_claimer.h"
#include "metagame/tower/tower_of_fortune_provider.h"
#include "net/metagame/request_lanes.h"

namespace configuration {
class IRuntimeConfiguration;
}

namespace metagame {

// What of the metagame brings its own state and requests.
class MetagameProvidersCollection {
 public:
  using Configuration = std::shared_ptr<const configuration::IRuntimeConfiguration>;

  // Its requests have their own order and retries: the queue should send them at once.
  MetagameProvidersCollection(std::shared_ptr<net::IMetagameClientQueue> queue, Configuration configuration,
                              decltype(TowerOfFortuneGame::LuckyCanMachineRetryLimitExceeded) analytics,
                              std::function<void()> restartGame);
  // For programs without a back end.
  MetagameProvidersCollection(Configuration configuration, std::shared_ptr<TowerOfFortuneProvider> tower)
      : TowerOfFortune(std::move(tower)), _configuration(std::move(configuration)) {}

  const std::shared_ptr<TowerOfFortuneProvider> TowerOfFortune;

  core::Task<> Update() const;  // while the game loads. Fails as requests do

  // With its prizes, unless a bomb or `forceLoseRewards` takes them.
  core::Task<ClaimedReward> FinishTowerOfFortune(std::shared_ptr<const IRewardClaimer> rewards,
                                                 bool forceLoseRewards = false) const;

 private:
  const Configuration _configuration;
};

}  // namespace metagame
