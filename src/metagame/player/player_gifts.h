#pragma once

#include "metagame/caches/reward_claimer.h"
#include "net/metagame/request_lanes.h"

// What the back end gives players beside the game. The caches have it as soon as the answer is there.
namespace metagame {

class MetagamePlayerCache;
struct WelcomeBackCharacterData;

RewardList RewardsOf(const WelcomeBackCharacterData& present);  // the champion or the wildcards first

// For who comes back after a long time. What it is stands in the player cache's ReengagementData.
class MetagameReengagementClient {
 public:
  MetagameReengagementClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                             std::shared_ptr<MetagamePlayerCache> playerCache,
                             std::shared_ptr<const IRewardClaimer> rewards)
      : _queue(std::move(queue)), _playerCache(std::move(playerCache)), _rewards(std::move(rewards)) {}

  core::Task<> ClaimWelcomeBackRewards();

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagamePlayerCache> _playerCache;
  const std::shared_ptr<const IRewardClaimer> _rewards;
};

// For who allows to be tracked by advertisers.
class MetagameTrackingClient {
 public:
  MetagameTrackingClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                         std::shared_ptr<MetagamePlayerCache> playerCache)
      : _queue(std::move(queue)), _playerCache(std::move(playerCache)) {}

  core::Task<int32_t> SendGetGemsForTracking();  // how many gems he got

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagamePlayerCache> _playerCache;
};

// For whom the customer support wants to compensate.
class MetagameSupportClient {
 public:
  MetagameSupportClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                        std::shared_ptr<const IRewardClaimer> rewards)
      : _queue(std::move(queue)), _rewards(std::move(rewards)) {}

  // For screens to show. None: it had been claimed before.
  core::Task<std::optional<PackReward>> ClaimRewards(std::string claimId);

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<const IRewardClaimer> _rewards;
};

}  // namespace metagame
