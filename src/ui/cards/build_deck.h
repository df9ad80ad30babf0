#pragma once

#include "metagame/model/items/deck.h"
#include "ui/cards/item_attribute_data.h"

namespace match {
struct PlayerGameplayProfile;
}
namespace metagame {
struct MetagameConfigCollection;
}

namespace ui {

// Builds a deck from the cards that a player uses, or used in an earlier match. Cards that this version of
// the game doesn't know are left out.
std::shared_ptr<metagame::Deck> BuildDeck(std::span<const match::PlayerItem> items,
                                          std::shared_ptr<const metagame::ItemConfigCollection> configs,
                                          metagame::Deck::Configuration configuration);

// Returns a player's attributes in a match. They come from the player's cards. A bot's attributes come from
// its skill instead, whatever cards it shows.
ItemAttributes GetMatchAttributes(const match::PlayerGameplayProfile& player,
                                  const metagame::MetagameConfigCollection& configs,
                                  metagame::Deck::Configuration configuration, int32_t levelCap = 0);

}  // namespace ui
