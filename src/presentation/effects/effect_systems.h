#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Of the arena and its effects.
void RegisterEffectSystems(match::SystemRegistry& registry);

}  // namespace presentation
