#pragma once

#include "match/assembly/data/player_gameplay_profile.h"

namespace metagame {
struct MetagameConfigCollection;
}

namespace match {

// What the player's cards make of them; a bot's skill decides over part of it. Client and server must agree.
AttributesWrapper CreateAttributes(const PlayerGameplayProfile& player,
                                   const metagame::MetagameConfigCollection& configs);

}  // namespace match
