#pragma once

#include "metagame/model/items/metagame_item_info.h"

namespace metagame {

// How a deck's cards stand on a screen: the string last, or beside the grip.
inline constexpr std::array DeckLegacyOrder = {ItemType::CHARACTER, ItemType::RACKET,    ItemType::GRIP,
                                               ItemType::SHOES,     ItemType::WRISTBAND, ItemType::TRAINER,
                                               ItemType::WORKOUT,   ItemType::STRING};
inline constexpr std::array DeckNewOrder = {ItemType::CHARACTER, ItemType::RACKET, ItemType::GRIP,
                                            ItemType::SHOES,     ItemType::STRING, ItemType::WRISTBAND,
                                            ItemType::TRAINER,   ItemType::WORKOUT};

}  // namespace metagame
