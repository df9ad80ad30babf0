#pragma once

#include "engine/core/ordered_map.h"
#include "match/model/item_type.h"
#include "metagame/model/items/player_item_info.h"

namespace metagame {

// A player's cards and decks, as the back end stores and sends them. Read with json::Read.
struct DeckRecord {
  int32_t position = 0;  // among all decks
  bool equipped = false, locked = false, selected = false, capByCharacter = false;
  std::string character, racquet, shoe, grip, coach, trainer, exercise, string, skin, name;

  std::string& operator[](match::ItemType type);  // the card's id
  const std::string& operator[](match::ItemType type) const { return const_cast<DeckRecord&>(*this)[type]; }
};

struct InventoryRecord {
  core::OrderedMap<std::string, PlayerItemInfo> items;
  std::vector<DeckRecord> decks;
  std::set<std::string> skins, smUpgradesAvailable;
  std::map<std::string, std::string> lastSkins;  // by character
};

}  // namespace metagame
