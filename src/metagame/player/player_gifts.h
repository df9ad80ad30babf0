#pragma once

#include "metagame/caches/reward_claimer.h"
#include "net/metagame/request_lanes.h"

// Gifts from the back end that don't come from playing. The caches take them over as soon as the answer
// arrives.
namespace metagame {

class MetagamePlayerCache;
struct WelcomeBackCharacterData;

RewardList RewardsOf(const WelcomeBackCharacterData& present);  // the champion or the wildcards first

// For players who come back after a long time. MetagamePlayerCache::ReengagementData describes the gift.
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

// For players who allow advertisers to track them.
class MetagameTrackingClient {
 public:
  MetagameTrackingClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                         std::shared_ptr<MetagamePlayerCache> playerCache)
      : _queue(std::move(queue)), _playerCache(std::move(playerCache)) {}

  core::Task<int32_t> SendGetGemsForTracking();  // returns the number of gems

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagamePlayerCache> _playerCache;
};

// For players whom customer support compensates.
class MetagameSupportClient {
 public:
  MetagameSupportClient(std::shared_ptr<net::IMetagameClientQueue> queue,
                        std::shared_ptr<const IRewardClaimer> rewards)
      : _queue(std::move(queue)), _rewards(std::move(rewards)) {}

  // Returns the rewards for screens to show, or nullopt if they were claimed before.
  core::Task<std::optional<RewardList>> ClaimRewards(std::string claimId);

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<const IRewardClaimer> _rewards;
};

}  // namespace metagame
