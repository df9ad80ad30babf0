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

// What somebody plays with, or has played with, as far as this version knows his cards.
std::shared_ptr<metagame::Deck> BuildDeck(std::span<const match::PlayerItem> items,
                                          std::shared_ptr<const metagame::ItemConfigCollection> configs,
                                          metagame::Deck::Configuration configuration);

// How good he is in his match: as his cards make him, or a bot's skill, whatever cards he shows.
ItemAttributes GetMatchAttributes(const match::PlayerGameplayProfile& player,
                                  const metagame::MetagameConfigCollection& configs,
                                  metagame::Deck::Configuration configuration, int32_t levelCap = 0);

}  // namespace ui
