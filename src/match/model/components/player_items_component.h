#pragma once

#include "match/model/player_item.h"

namespace match {

struct PlayerItemsComponent {
  std::vector<PlayerItem> EquippedItem;

  // Grows with the levels of all equipped items except the string. The character's level counts three times.
  float GetStaminaBaseStat() const;
};

}  // namespace match
