#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Of what a finger leaves on the court, and hints to it.
void RegisterInputSystems(match::SystemRegistry& registry);

}  // namespace presentation
