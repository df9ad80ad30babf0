#pragma once

#include "match/simulation/systems/system_registry.h"

namespace presentation {

// The systems that show a match. Their features and their order stand in the match's own lists.
void RegisterPresentationSystems(match::SystemRegistry& registry);

}  // namespace presentation
