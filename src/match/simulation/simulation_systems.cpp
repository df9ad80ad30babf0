#include "match/simulation/simulation_systems.h"

#include "match/simulation/strokes/stroke_systems.h"

namespace match {

void RegisterSimulationSystems(SystemRegistry& registry) { RegisterStrokeSystems(registry); }

}  // namespace match
