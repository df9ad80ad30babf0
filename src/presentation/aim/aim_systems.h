#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Of where strokes may land.
void RegisterAimSystems(match::SystemRegistry& registry);

}  // namespace presentation
