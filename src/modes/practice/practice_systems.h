#pragma once

#include "match/simulation/systems/system_registry.h"

namespace modes {

// What ball machines add to a match.
void RegisterPracticeSystems(match::SystemRegistry& registry);

}  // namespace modes
