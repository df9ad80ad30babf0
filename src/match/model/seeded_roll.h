#pragma once

#include "engine/core/random.h"

namespace match {

// No match comes near so many rolls from one seed. More in a replay's file would only keep its viewer waiting.
inline constexpr int32_t kMostRolls = 100'000;

// The roll after `rollsSoFar` others from the same seed, in [0, 1]; 0 for a negative number of them. Nothing
// but these two numbers decides it, so client, server and replay agree without sharing a generator.
float SeededRoll(int32_t seed, int32_t rollsSoFar);

}  // namespace match
