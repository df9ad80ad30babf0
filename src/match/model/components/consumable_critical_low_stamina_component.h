#pragma once

#include "match/model/critical_skill.h"

namespace match {

// Critical hits by the player's string.
struct ConsumableCriticalLowStaminaComponent : CriticalSkill {};

}  // namespace match
