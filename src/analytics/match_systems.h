#pragma once

#include "match/simulation/systems/system_registry.h"

namespace analytics {

// What the local player does in a match, seen where the client simulates it: strokes, points, ways. Matches report
// it to the RudaraAnalytics among their services; those without one leave these systems out.
void RegisterAnalyticsSystems(match::SystemRegistry& registry);

}  // namespace analytics
