#pragma once

#include "metagame/caches/metagame_cache.h"
#include "metagame/model/items/player_item_info.h"
#include "metagame/model/rewards/bag_item_prize.h"

namespace metagame {

// The player's cards.
class IPlayerInventoryCacheReadonly : public MetagameCache<IPlayerInventoryCacheReadonly> {
 public:
  core::Event<const std::string&> ItemUnlocked;  // raised for a card that the player never had before

  virtual const PlayerItemInfo* GetPlayerItemInfo(const std::string& itemId) const = 0;  // null if not owned
  bool HasItem(const std::string& itemId) const { return GetPlayerItemInfo(itemId) != nullptr; }
  int32_t GetCopiesOwned(const std::string& itemId) const {
    const PlayerItemInfo* card = GetPlayerItemInfo(itemId);
    return card ? card->CopiesOwned : 0;
  }
};

class IPlayerInventoryCache : public IPlayerInventoryCacheReadonly {
 public:
  // The quantity may be negative. Observers aren't told until NotifyObservers.
  virtual void AddItemAmount(const std::string& itemId, int32_t quantity) = 0;
  virtual void EarnItem(const std::string& itemId, int32_t quantity, int32_t level) = 0;
  virtual bool EarnSkin(const std::string& skinId) = 0;  // false if the player already had it

  // Between these calls ItemUnlocked isn't raised, so that a bag can show its cards first.
  virtual void HoldItemUnlockedEvents() = 0;
  virtual void ReleaseItemUnlockedEvents() = 0;
};

// Returns those of the cards that the player never had. Ask before the cards are added to the inventory.
std::vector<BagItemPrize> GetNewAcquiredCardsOnAddedDeck(const IPlayerInventoryCacheReadonly& inventoryCache,
                                                         std::span<const BagItemPrize> acquiredCards);

}  // namespace metagame
