#include "metagame/caches/inventory_cache.h"

namespace metagame {

std::vector<BagItemPrize> GetNewAcquiredCardsOnAddedDeck(const IPlayerInventoryCacheReadonly& inventoryCache,
                                                         std::span<const BagItemPrize> acquiredCards) {
  std::vector<BagItemPrize> added;
  for (const BagItemPrize& card : acquiredCards) {
    const PlayerItemInfo* info = inventoryCache.GetPlayerItemInfo(card.Id);
    if (info && info->Level == 0 && info->CopiesOwned == card.Quantity) added.push_back(card);
  }
  return added;
}

}  // namespace metagame
