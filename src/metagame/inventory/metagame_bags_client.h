#pragma once

#include "metagame/caches/premium_cache.h"
#include "metagame/caches/season_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "net/metagame/metagame_async_client.h"

namespace metagame {

class IMetagamePlayerCache;

// Sends the back end what players do with their bags. Where players shouldn't have to wait, the caches change
// before the answer.
//
// Collecting a bag only returns its contents. They become the player's with ApplyOpeningChestRewards, once
// the player has seen them. Until then the bag counts as interrupted and appears again at the next start.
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
  core::Task<> AddBagToQueue(int32_t index);  // it begins to open after the current one
  core::Task<> MarkBagNotNew(int32_t index);

  core::Task<MatchBagPrize> CollectBagPrize(int32_t index, bool forceOpen);  // `forceOpen` costs gems
  core::Task<MetagameBagPrize> CollectVictoryChest();
  core::Task<MetagameBagPrize> CollectFreeChest();
  // Prefers bags with the wanted origin. Returns nullopt if there is no given bag.
  core::Task<std::optional<PendingBagPrize>> CollectPendingChest(RewardOrigin origin);

  // Exchanges a card in the bag for another one.
  core::Task<BagItemPrize> RerollItem(std::string openingChestId, std::string itemId);

  core::Task<> ApplyOpeningChestRewards(std::string openingChestId);  // the caches must have them already

  core::Task<> TryRefreshBags();
  bool WaitingForRefresh() const { return *_waitingForRefresh; }

 private:
  const std::shared_ptr<net::IMetagameAsyncClientQueue> _queue;
  const Caches _caches;
  const std::shared_ptr<bool> _waitingForRefresh = std::make_shared<bool>(false);
};

}  // namespace metagame
