/*
 * Declares the single entry point through which the player systems are registered.
 */
#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

void RegisterPlayerSystems(SystemRegistry& registry);

}  // namespace match
