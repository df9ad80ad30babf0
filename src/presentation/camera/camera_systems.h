#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Of the match camera.
void RegisterCameraSystems(match::SystemRegistry& registry);

}  // namespace presentation
