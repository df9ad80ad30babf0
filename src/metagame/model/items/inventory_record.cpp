/*
 * Ties the stored inventory and its decks to their JSON fields, and lets code such as DeckRules
 * reach a deck's card ids by item type instead of by field name.
 */
#include "metagame/model/items/inventory_record.h"

#include "engine/core/fields.h"

using enum json::Mark;

FIELDS(metagame::DeckRecord, {"position", &R::position}, {"equipped", &R::equipped, Optional},
       {"locked", &R::locked, Optional}, {"selected", &R::selected, Optional},
       {"capByCharacter", &R::capByCharacter, Optional}, {"character", &R::character, Optional},
       {"racquet", &R::racquet, Optional}, {"shoe", &R::shoe, Optional}, {"grip", &R::grip, Optional},
       {"coach", &R::coach, Optional}, {"trainer", &R::trainer, Optional},
       {"exercise", &R::exercise, Optional}, {"string", &R::string, Optional}, {"skin", &R::skin, Optional},
       {"name", &R::name, Optional})
FIELDS(metagame::InventoryRecord, {"items", &R::items}, {"decks", &R::decks}, {"skins", &R::skins},
       {"smUpgradesAvailable", &R::smUpgradesAvailable, Optional}, {"lastSkins", &R::lastSkins})

namespace metagame {

std::string& DeckRecord::operator[](match::ItemType type) {
  // The type's value is the index, so the slots must follow the order of ItemType's members. The
  // assertion below compares only the counts: whoever reorders the enumeration must reorder this
  // table too, or ids end up in the wrong fields.
  constexpr std::string DeckRecord::*slots[] = {
      &DeckRecord::character, &DeckRecord::racquet, &DeckRecord::shoe,     &DeckRecord::grip,
      &DeckRecord::coach,     &DeckRecord::trainer, &DeckRecord::exercise, &DeckRecord::string};
  static_assert(std::size(slots) == core::MemberCount<match::ItemType>());
  return this->*slots[static_cast<size_t>(type)];
}

}  // namespace metagame
