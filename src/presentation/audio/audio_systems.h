#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// Of what a match sounds like.
void RegisterAudioSystems(match::SystemRegistry& registry);

}  // namespace presentation
