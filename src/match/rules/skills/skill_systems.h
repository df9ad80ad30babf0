#pragma once

#include "match/simulation/systems/system_registry.h"

namespace match {

// What characters' skills, boosters and emojis do in a match.
void RegisterSkillSystems(SystemRegistry& registry);

}  // namespace match
