#pragma once

#include "match/model/player_item.h"

namespace match {

struct PlayerItemsComponent {
  std::vector<PlayerItem> EquippedItem;

  // Grows with the levels of everything but the string; the character counts three times.
  float GetStaminaBaseStat() const;
};

}  // namespace match
