#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Registers the systems of scores, messages and everything else over the picture.
void RegisterHudSystems(match::SystemRegistry& registry);

}  // namespace presentation
