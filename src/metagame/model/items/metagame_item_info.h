#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"
#include "match/model/item_type.h"

namespace metagame {

using match::ItemType;

ENUM(ItemRarity, int32_t, COMMON, RARE, EPIC, UNIQUE, UNKNOWN)
ENUM(ItemCategory, int32_t, EQUIPABLEITEM = 1, UPGRADABLEITEM = 2, CONSUMABLEITEM = 4, REWARDABLEITEM = 8)

// The price of an upgrade to the next level: copies of the card, and coins.
struct MetagameItemUpgradeInfo {
  int32_t Quantity = 0, SoftCurrencyCost = 0;
};

// A card's data outside of matches. Levels count from 0; players see BaseLevel added.
struct MetagameItemInfo {
  ItemRarity Rarity = ItemRarity::COMMON;
  ItemType Type = ItemType::CHARACTER;
  int32_t BaseLevel = 1;
  int32_t Category = 0;                           // ItemCategory flags
  std::vector<MetagameItemUpgradeInfo> Upgrades;  // from each level to the next
  std::string UnlockTourId;
  core::DateTime EarlyAccessUntil = core::DateTime::Min, AvailableUntil = core::DateTime::Max;
  std::string LinkedToItemId;  // the primary form's card; empty unless this is a second form

  bool Is(ItemCategory category) const { return (Category & static_cast<int32_t>(category)) != 0; }
  int32_t UnlockTourNumber() const;  // 5 for "Tour5", 0 for other names
  bool IsNotAvailable(core::DateTime now) const { return AvailableUntil <= now; }
  // False for cards that operators have withdrawn or still hold back. Only prizes that name them give them.
  bool MayBeDrawn(core::DateTime now) const { return !IsNotAvailable(now) && EarlyAccessUntil < now; }

  int32_t GetMaxLevel() const { return static_cast<int32_t>(Upgrades.size()); }
  bool HasUpgrades() const { return !Upgrades.empty(); }
  bool IsMaxLevel(int32_t level) const { return level >= GetMaxLevel(); }
  // Levels can be negative, as matches may cap a card below its first level. These functions then treat them
  // as 0.
  MetagameItemUpgradeInfo GetMetagameItemUpgradeInfo(int32_t level) const;  // zero at the maximum
  int32_t GetCopiesForNextLevel(int32_t level) const;                       // -1 at the maximum
  bool IsUpgradeAvailable(int32_t level, int32_t copiesOwned) const;
  // The level that the card reaches if all these copies are spent on upgrades.
  int32_t GetCurrentMaxUpgradableLevel(int32_t level, int32_t copiesOwned) const;
};

}  // namespace metagame
