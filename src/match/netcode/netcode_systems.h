#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// Registers all systems of this layer, and its features with the order of their systems.
void RegisterNetcodeSystems(SystemRegistry& registry);

}  // namespace match
