#pragma once

#include "metagame/model/items/metagame_item_info.h"

namespace metagame {

// The order of a deck's cards on screens, with the string at the end or beside the grip.
inline constexpr std::array DeckLegacyOrder = {ItemType::CHARACTER, ItemType::RACKET,    ItemType::GRIP,
                                               ItemType::SHOES,     ItemType::WRISTBAND, ItemType::TRAINER,
                                               ItemType::WORKOUT,   ItemType::STRING};
inline constexpr std::array DeckNewOrder = {ItemType::CHARACTER, ItemType::RACKET, ItemType::GRIP,
                                            ItemType::SHOES,     ItemType::STRING, ItemType::WRISTBAND,
                                            ItemType::TRAINER,   ItemType::WORKOUT};

}  // namespace metagame
