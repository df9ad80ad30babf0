#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Of scores, messages and what else lies over the picture.
void RegisterHudSystems(match::SystemRegistry& registry);

}  // namespace presentation
