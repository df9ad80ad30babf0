#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Of the movements of players, referees and spectators.
void RegisterAnimationSystems(match::SystemRegistry& registry);

}  // namespace presentation
