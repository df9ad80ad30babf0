#pragma once

#include "metagame/caches/player_tokens_cache.h"
#include "metagame/model/rewards/pack_reward.h"
#include "net/metagame/request_lanes.h"

namespace configuration {
class IRuntimeConfiguration;
}

// What the back end gives players beside the game. The caches have it as soon as the answer is there.
namespace metagame {

class MetagameBagCache;
class MetagamePlayerCache;
class PlayerBoosterInventoryCache;
class PlayerInventoryCache;

// For who comes back after a long time. What it is stands in the player cache's ReengagementData.
class MetagameReengagementClient {
 public:
  MetagameReengagementClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                             std::shared_ptr<MetagamePlayerCache> playerCache)
      : _queue(std::move(queue)), _playerCache(std::move(playerCache)) {}

  core::Task<> ClaimWelcomeBackRewards();

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagamePlayerCache> _playerCache;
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
  struct Caches {
    std::shared_ptr<MetagamePlayerCache> Player;
    std::shared_ptr<MetagameBagCache> Bags;
    std::shared_ptr<PlayerInventoryCache> Inventory;
    std::shared_ptr<PlayerBoosterInventoryCache> Boosters;
    std::shared_ptr<IPlayerTokensCache> Tokens;
  };

  MetagameSupportClient(std::shared_ptr<net::IMetagameClientQueue> queue, Caches caches,
                        std::shared_ptr<const configuration::IRuntimeConfiguration> configuration)
      : _queue(std::move(queue)), _caches(std::move(caches)), _configuration(std::move(configuration)) {}

  // For screens to show. None: it had been claimed before.
  core::Task<std::optional<PackReward>> ClaimRewards(std::string claimId);

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const Caches _caches;
  const std::shared_ptr<const configuration::IRuntimeConfiguration> _configuration;
};

}  // namespace metagame
