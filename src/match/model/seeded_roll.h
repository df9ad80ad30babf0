#pragma once

#include "engine/core/random.h"

namespace match {

// Far more rolls per seed than matches need. A replay file that asks for more would only stall its viewer.
inline constexpr int32_t kMaxRolls = 100'000;

// The roll after `rollsSoFar` others from the same seed, in [0, 1]; 0 for a negative number of them. Nothing
// but these two numbers decides it, so client, server and replay agree without sharing a generator.
float SeededRoll(int32_t seed, int32_t rollsSoFar);

}  // namespace match
