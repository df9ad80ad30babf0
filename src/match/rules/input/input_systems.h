#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// Registers the systems that turn touches into inputs, and inputs into strokes.
void RegisterInputSystems(SystemRegistry& registry);

}  // namespace match
