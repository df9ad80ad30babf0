#pragma once

#include "engine/core/random.h"

namespace match {

// A match's own random numbers, for what only its server decides. The same seed gives the same match,
// whatever else the process runs.
class MatchRandom {
 public:
  explicit MatchRandom(int32_t seed) : _random(seed) {}

  float Value() { return static_cast<float>(_random.NextDouble()); }
  float Range(float min, float max) { return min + (max - min) * Value(); }
  int32_t Range(int32_t min, int32_t max) {  // excluding max
    return min + static_cast<int32_t>(_random.NextDouble() * (max - min));
  }

 private:
  core::SeededRandom _random;
};

}  // namespace match
