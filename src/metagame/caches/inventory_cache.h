#pragma once

#include "engine/core/date_time.h"

namespace metagame {

// A card as its player has it.
struct PlayerItemInfo {
  std::string ItemId;
  int32_t CopiesOwned = 0;  // not yet spent on upgrades
  int32_t Level = 0;
  bool Equipped = false;
  bool IsNew = false;                         // not seen yet
  std::optional<core::DateTime> FavoritedAt;  // none: no favourite
  int32_t LastDismissedGemBadgeLevel = -1;    // −1: never dismissed
};

// Copies of a card that a bag holds.
struct BagItemPrize {
  std::string Id;
  int32_t Quantity = 0;
  bool operator==(const BagItemPrize&) const = default;
};

// The player's cards.
class IPlayerInventoryCacheReadonly {
 public:
  virtual ~IPlayerInventoryCacheReadonly() = default;
  virtual const PlayerItemInfo* GetPlayerItemInfo(const std::string& itemId) const = 0;  // null: not owned
};

class IPlayerInventoryCache {
 public:
  virtual ~IPlayerInventoryCache() = default;
  virtual void AddQuantity(const std::string& itemId, int32_t quantity) = 0;  // may be less than zero
  virtual void EarnItem(const std::string& itemId, int32_t quantity, int32_t level) = 0;
  virtual void NotifyObservers() = 0;
};

// Which of the cards just added to the inventory the player had never had before.
std::vector<BagItemPrize> GetNewAcquiredCardsOnAddedDeck(const IPlayerInventoryCacheReadonly& inventoryCache,
                                                         std::span<const BagItemPrize> acquiredCards);

}  // namespace metagame
