/*
 * Adds up one stat for each equipped item that counts; without items the sum is 0.
 */
#include "match/model/components/player_items_component.h"

namespace match {

float PlayerItemsComponent::GetStaminaBaseStat() const {
  float sum = 0;
  for (const PlayerItem& item : EquippedItem) {
    if (item.Type == ItemType::STRING) continue;
    // Level 10 gives 2.5, or 7.5 for the character; level 0 still gives 1.
    const float stat = static_cast<float>(item.Level) * 0.15f + 1;
    sum += item.Type == ItemType::CHARACTER ? stat * 3 : stat;
  }
  return sum;
}

}  // namespace match
