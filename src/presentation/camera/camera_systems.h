#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Registers the systems of the match camera.
void RegisterCameraSystems(match::SystemRegistry& registry);

}  // namespace presentation
