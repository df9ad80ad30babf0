#pragma once

#include "engine/core/enumeration.h"

namespace match {

// A side of the opponent's half, as the player sees it.
ENUM(CourtOpponentSide, int32_t, None, Left, Right)

}  // namespace match
