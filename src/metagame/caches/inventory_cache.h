#pragma once

#include "metagame/caches/metagame_cache.h"
#include "metagame/model/items/player_item_info.h"
#include "metagame/model/rewards/bag_item_prize.h"

namespace metagame {

// The player's cards.
class IPlayerInventoryCacheReadonly : public MetagameCache<IPlayerInventoryCacheReadonly> {
 public:
  virtual const PlayerItemInfo* GetPlayerItemInfo(const std::string& itemId) const = 0;  // null: not owned
};

class IPlayerInventoryCache : public IPlayerInventoryCacheReadonly {
 public:
  virtual void AddQuantity(const std::string& itemId, int32_t quantity) = 0;  // may be less than zero
  virtual void EarnItem(const std::string& itemId, int32_t quantity, int32_t level) = 0;
};

// Which of the cards just added to the inventory the player had never had before.
std::vector<BagItemPrize> GetNewAcquiredCardsOnAddedDeck(const IPlayerInventoryCacheReadonly& inventoryCache,
                                                         std::span<const BagItemPrize> acquiredCards);

}  // namespace metagame
