#pragma once

#include "metagame/caches/premium_cache.h"
#include "metagame/caches/season_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "net/metagame/metagame_async_client.h"

namespace metagame {

class IMetagamePlayerCache;

// What players do with their bags. The caches show it at once where players would wait.
//
// Collecting a bag only tells what is inside. It is the player's once he has seen it: with
// ApplyOpeningChestRewards. If he never does, the next start has the bag as an interrupted one.
class MetagameBagsClient {
 public:
  struct Caches {
    std::shared_ptr<MetagameBagCache> bags;
    std::shared_ptr<IMetagamePlayerCache> player;
    std::shared_ptr<const IMetagamePremiumCacheReadonly> premium;
    std::shared_ptr<IMetagameSeasonCache> season;
  };
  struct MatchBagPrize {
    MetagameBagPrize Prize;
    int32_t GemsSpent = 0;
  };
  struct PendingBagPrize {
    MetagameMatchBag Bag;
    MetagameBagPrize Prize;
  };

  MetagameBagsClient(std::shared_ptr<net::IMetagameAsyncClientQueue> queue, Caches caches)
      : _queue(std::move(queue)), _caches(std::move(caches)) {}

  core::Task<> UnlockBag(int32_t index);
  core::Task<> AddBagToQueue(int32_t index);  // it opens after the one that opens now
  core::Task<> MarkBagNotNew(int32_t index);

  core::Task<MatchBagPrize> CollectBagPrize(int32_t index, bool forceOpen);  // for gems, if it must be now
  core::Task<MetagameBagPrize> CollectVictoryChest();
  core::Task<MetagameBagPrize> CollectFreeChest();
  // One of the wanted origin comes first; none: there is no given bag.
  core::Task<std::optional<PendingBagPrize>> CollectPendingChest(RewardOrigin origin);

  // Another card in place of one.
  core::Task<BagItemPrize> RerollItem(std::string openingChestId, std::string itemId);

  core::Task<> ApplyOpeningChestRewards(std::string openingChestId);  // the caches have them already

  core::Task<> TryRefreshBags();
  bool WaitingForRefresh() const { return *_waitingForRefresh; }

 private:
  const std::shared_ptr<net::IMetagameAsyncClientQueue> _queue;
  const Caches _caches;
  const std::shared_ptr<bool> _waitingForRefresh = std::make_shared<bool>(false);
};

}  // namespace metagame
