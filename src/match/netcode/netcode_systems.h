#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// The makers of all systems in this layer, and the orders of its features.
void RegisterNetcodeSystems(SystemRegistry& registry);

}  // namespace match
