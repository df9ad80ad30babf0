#pragma once

#include "match/model/critical_skill.h"

namespace match {

// Critical strokes due to the player's string.
struct ConsumableCriticalLowStaminaComponent : CriticalSkill {};

}  // namespace match
