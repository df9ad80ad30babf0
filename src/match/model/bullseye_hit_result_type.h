/*
 * Names the outcomes of a try at the bullseye, with NoStroke kept apart from Miss.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(BullseyeHitResultType, int32_t, NoStroke, Hit, Miss)

}  // namespace match
