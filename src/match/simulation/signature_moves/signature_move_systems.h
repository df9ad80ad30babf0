#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// The makers of all signature moves, and the order in which they run.
void RegisterSignatureMoveSystems(SystemRegistry& registry);

}  // namespace match
