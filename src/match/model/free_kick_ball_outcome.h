/*
 * Names how a free kick ball ended; results start out as None.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(FreeKickBallOutcome, int32_t, None, Goal, TargetGoal, Miss, Blocked)

}  // namespace match
