/*
 * Names the arena's sizes as 32-bit values, with Custom beside the three graded ones.
 */
#pragma once

#include "engine/core/enumeration.h"

namespace match {

ENUM(ArenaSize, int32_t, Small, Medium, Large, Custom)

}  // namespace match
