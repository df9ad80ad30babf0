#pragma once

#include "engine/core/enumeration.h"

namespace match {

// On which side a player stands, by the sign of their x.
ENUM(CourtServeSide, int32_t, Left, Right)

}  // namespace match
