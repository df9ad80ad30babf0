#pragma once

namespace core {

// The engine's own generator, for what no two machines need to agree on. Main thread only.
class SharedRandom {
 public:
  static void Seed(uint32_t seed);  // starts from the machine's entropy otherwise

  static float Value();                            // in [0, 1]
  static float Range(float min, float max);        // both ends included
  static int32_t Range(int32_t min, int32_t max);  // without max; min when there is nothing between
};

}  // namespace core
