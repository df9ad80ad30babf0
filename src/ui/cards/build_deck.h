#pragma once

#include "metagame/model/items/deck.h"

namespace ui {

// What somebody plays with, or has played with, as far as this version knows his cards.
std::shared_ptr<metagame::Deck> BuildDeck(std::span<const match::PlayerItem> items,
                                          std::shared_ptr<const metagame::ItemConfigCollection> configs,
                                          metagame::Deck::Configuration configuration);

}  // namespace ui
