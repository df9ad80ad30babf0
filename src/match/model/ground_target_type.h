/*
 * Lists the kinds of ground target, stored as int32_t.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(GroundTargetType, int32_t, Trigger, Score, Out)

}  // namespace match
