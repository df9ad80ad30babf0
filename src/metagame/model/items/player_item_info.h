#pragma once

#include "engine/core/date_time.h"

namespace metagame {

// A card as its player has it. Read with json::Read.
struct PlayerItemInfo {
  std::string ItemId;
  int32_t CopiesOwned = 0;  // not yet spent on upgrades
  int32_t Level = 0;
  bool Equipped = false;                      // in the active deck
  bool IsNew = false;                         // not seen yet
  std::optional<core::DateTime> FavoritedAt;  // none: no favourite
  int32_t LastDismissedGemBadgeLevel = -1;    // −1: never dismissed

  // What only this program knows.
  bool IsNewCard = false;      // just obtained
  int32_t SimulatedLevel = 0;  // a screen shows the card as if it were upgraded so far

  bool IsFavorite() const { return FavoritedAt.has_value(); }
  bool HasSimulatedUpgrades() const { return Level < SimulatedLevel; }
  int32_t AvailableSimulatedUpgrades() const { return SimulatedLevel - Level; }
  bool IsGemBadgeDismissedForLevel() const { return LastDismissedGemBadgeLevel >= Level; }

  void Unequip();  // a card of which no copy is owned is no favourite any more
  void DismissGemBadge() { LastDismissedGemBadgeLevel = std::max(LastDismissedGemBadgeLevel, Level); }
};

}  // namespace metagame
