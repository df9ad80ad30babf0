#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// From touches to inputs, and from inputs to strokes.
void RegisterInputSystems(SystemRegistry& registry);

}  // namespace match
