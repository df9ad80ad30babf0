#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Registers the systems of the ball, its flight and its trails.
void RegisterBallSystems(match::SystemRegistry& registry);

}  // namespace presentation
