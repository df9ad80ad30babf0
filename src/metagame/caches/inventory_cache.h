#pragma once

#include "metagame/caches/metagame_cache.h"
#include "metagame/model/items/player_item_info.h"
#include "metagame/model/rewards/bag_item_prize.h"

namespace metagame {

// The player's cards.
class IPlayerInventoryCacheReadonly : public MetagameCache<IPlayerInventoryCacheReadonly> {
 public:
  core::Event<const std::string&> ItemUnlocked;  // a card that he had never had

  virtual const PlayerItemInfo* GetPlayerItemInfo(const std::string& itemId) const = 0;  // null: not owned
  bool HasItem(const std::string& itemId) const { return GetPlayerItemInfo(itemId) != nullptr; }
  int32_t GetCopiesOwned(const std::string& itemId) const {
    const PlayerItemInfo* card = GetPlayerItemInfo(itemId);
    return card ? card->CopiesOwned : 0;
  }
};

class IPlayerInventoryCache : public IPlayerInventoryCacheReadonly {
 public:
  // The quantity may be less than zero. Nobody hears of it before NotifyObservers.
  virtual void AddItemAmount(const std::string& itemId, int32_t quantity) = 0;
  virtual void EarnItem(const std::string& itemId, int32_t quantity, int32_t level) = 0;
  virtual bool EarnSkin(const std::string& skinId) = 0;  // false: he had it already

  // Meanwhile nobody hears of unlocked cards: a bag shows them first.
  virtual void HoldItemUnlockedEvents() = 0;
  virtual void ReleaseItemUnlockedEvents() = 0;
};

// Which of the cards just added to the inventory the player had never had before.
std::vector<BagItemPrize> GetNewAcquiredCardsOnAddedDeck(const IPlayerInventoryCacheReadonly& inventoryCache,
                                                         std::span<const BagItemPrize> acquiredCards);

}  // namespace metagame
