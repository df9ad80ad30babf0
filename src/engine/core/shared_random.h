#pragma once

namespace core {

// The engine's own generator, for random numbers that may differ between machines. Main thread only.
class SharedRandom {
 public:
  static void Seed(uint32_t seed);  // by default, the seed is random

  static float Value();                            // in [0, 1]
  static float Range(float min, float max);        // both ends included
  static int32_t Range(int32_t min, int32_t max);  // max is excluded; returns min if the range is empty
};

}  // namespace core
