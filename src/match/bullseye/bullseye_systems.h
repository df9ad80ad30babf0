#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// The bullseye minigame: a machine shoots balls, and one player strikes them at a moving target. Servers
// provide their IMinigameServer.
void RegisterBullseyeSystems(SystemRegistry& registry);

}  // namespace match
