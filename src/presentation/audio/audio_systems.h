#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Registers the systems that make a match's sounds.
void RegisterAudioSystems(match::SystemRegistry& registry);

}  // namespace presentation
