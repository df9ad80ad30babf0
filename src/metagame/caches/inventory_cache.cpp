/*
 * Filters won cards down to those the inventory doesn't hold yet, in their given order; a new card
 * listed twice stays twice.
 */
#include "metagame/caches/inventory_cache.h"

namespace metagame {

std::vector<BagItemPrize> GetNewAcquiredCardsOnAddedDeck(const IPlayerInventoryCacheReadonly& inventoryCache,
                                                         std::span<const BagItemPrize> acquiredCards) {
  std::vector<BagItemPrize> added;
  for (const BagItemPrize& card : acquiredCards)
    if (!inventoryCache.HasItem(card.Id)) added.push_back(card);
  return added;
}

}  // namespace metagame
