#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Registers the systems that show swipes, taps and hints for them on the court.
void RegisterInputSystems(match::SystemRegistry& registry);

}  // namespace presentation
