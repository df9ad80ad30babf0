#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// Bots play on the server. They send the inputs that a player's device would send; without bots the systems
// find nothing to do.
void RegisterBotSystems(SystemRegistry& registry);

}  // namespace match
