#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Of the ball, its flight and its trails.
void RegisterBallSystems(match::SystemRegistry& registry);

}  // namespace presentation
