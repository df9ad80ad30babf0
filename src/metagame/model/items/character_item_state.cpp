/*
 * Keeps the screen's equipped flag in step with the shared inventory record.
 */
#include "metagame/model/items/character_item_state.h"

namespace metagame {

void CharacterItemState::Equip() {
  Unequip();
  _equipped = Info->Equipped = true;
}

void CharacterItemState::Unequip() {
  _equipped = false;
  Info->Unequip();
}

}  // namespace metagame
