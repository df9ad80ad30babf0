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

// Returns the lineup that somebody uses, or has used, without the cards that this version doesn't know.
std::shared_ptr<metagame::Deck> BuildDeck(std::span<const match::PlayerItem> items,
                                          std::shared_ptr<const metagame::ItemConfigCollection> configs,
                                          metagame::Deck::Configuration configuration);

// Returns a player's attributes in a match. They follow from the player's cards, but a bot's from its skill,
// whatever cards it shows.
ItemAttributes GetMatchAttributes(const match::PlayerGameplayProfile& player,
                                  const metagame::MetagameConfigCollection& configs,
                                  metagame::Deck::Configuration configuration, int32_t levelCap = 0);

}  // namespace ui
