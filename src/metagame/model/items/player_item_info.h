#pragma once

#include "engine/core/date_time.h"

namespace metagame {

// A card that the player has. Read with json::Read.
struct PlayerItemInfo {
  std::string ItemId;
  int32_t CopiesOwned = 0;  // not yet spent on upgrades
  int32_t Level = 0;
  bool Equipped = false;                      // in the active deck
  bool IsNew = false;                         // not seen yet
  std::optional<core::DateTime> FavoritedAt;  // nullopt if it is no favourite
  int32_t LastDismissedGemBadgeLevel = -1;    // −1: never dismissed

  // The back end doesn't know these.
  bool IsNewCard = false;      // just obtained
  int32_t SimulatedLevel = 0;  // the level at which a screen shows the card when trying out upgrades

  bool IsFavorite() const { return FavoritedAt.has_value(); }
  bool HasSimulatedUpgrades() const { return Level < SimulatedLevel; }
  int32_t AvailableSimulatedUpgrades() const { return SimulatedLevel - Level; }
  bool IsGemBadgeDismissedForLevel() const { return LastDismissedGemBadgeLevel >= Level; }

  void Unequip();  // a card without owned copies also stops being a favourite
  void DismissGemBadge() { LastDismissedGemBadgeLevel = std::max(LastDismissedGemBadgeLevel, Level); }
};

}  // namespace metagame
