#pragma once

#include "match/assembly/data/player_gameplay_profile.h"

namespace metagame {
struct MetagameConfigCollection;
}

namespace match {

// Computes a player's attributes from their cards. For bots, their skill decides part of them. Client and
// server must get the same result.
AttributesWrapper CreateAttributes(const PlayerGameplayProfile& player,
                                   const metagame::MetagameConfigCollection& configs);

}  // namespace match
