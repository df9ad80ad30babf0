#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Registers the systems that animate players, referees and spectators.
void RegisterAnimationSystems(match::SystemRegistry& registry);

}  // namespace presentation
