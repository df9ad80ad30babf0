#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// Registers the features that simulate one step. To run such a feature, mark the entities to advance as
// Clockable, call the feature's Cleanup and Execute once per tick, and clear the mark. Unmarked entities
// stand still.
void RegisterSimulationFeatures(SystemRegistry& registry);

}  // namespace match
