#pragma once

#include "engine/core/enumeration.h"

namespace match {

// The target's rings, from the inside out.
ENUM(BullseyeHitTargetType, int32_t, NoHit, TargetA, TargetB, TargetC)

}  // namespace match
