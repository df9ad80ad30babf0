#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// Registers all systems of this layer. RegisterSimulationFeatures sets their order.
void RegisterSimulationSystems(SystemRegistry& registry);

}  // namespace match
