#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// The features that simulate one step. Whoever runs one marks the entities to advance as Clockable, runs
// Cleanup and Execute once a tick, and clears the mark; everything else stands still.
void RegisterSimulationFeatures(SystemRegistry& registry);

}  // namespace match
