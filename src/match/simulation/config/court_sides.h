#pragma once

#include "engine/core/enumeration.h"

namespace match {

// The net runs along x at z = 0; a half is named after the sign of its z.
ENUM(HalfCourtSide, int32_t, Negative, Positive)

// On the negative half the deuce court lies at positive x, on the positive half at negative x.
ENUM(CourtSide, int32_t, AdCourt, DeuceCourt)

ENUM(TerrainType, int32_t, Grass, Clay, Hard)

}  // namespace match
