#pragma once

#include "match/simulation/systems/system_registry.h"

namespace analytics {

// Registers systems that report what the local player does in the client's simulation: strokes, points,
// movements. They report to the RudaraAnalytics among the match's services; matches without one leave these
// systems out.
void RegisterAnalyticsSystems(match::SystemRegistry& registry);

}  // namespace analytics
