#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// The makers of all systems in this layer; their order stands in RegisterSimulationFeatures.
void RegisterSimulationSystems(SystemRegistry& registry);

}  // namespace match
