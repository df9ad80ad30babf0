#pragma once

#include "engine/core/enumeration.h"

namespace match {

// The value is the factor on a target's points.
ENUM(StrokeStrength, int32_t, Weak = 1, Regular, Strong)

}  // namespace match
