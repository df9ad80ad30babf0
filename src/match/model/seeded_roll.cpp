/*
 * Restarts the generator on each call and draws rollsSoFar + 1 times, at most kMaxRolls.
 */
#include "match/model/seeded_roll.h"

namespace match {

float SeededRoll(int32_t seed, int32_t rollsSoFar) {
  core::SeededRandom random(seed);
  double draw = 0;
  for (int32_t i = 0; i <= std::min(rollsSoFar, kMaxRolls - 1); ++i) draw = random.NextDouble();
  return static_cast<float>(draw);
}

}  // namespace match
