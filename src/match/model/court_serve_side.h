#pragma once

#include "engine/core/enumeration.h"

namespace match {

// Where a player stands: the sign of his x.
ENUM(CourtServeSide, int32_t, Left, Right)

}  // namespace match
