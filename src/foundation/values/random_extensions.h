#pragma once

#include "engine/core/random.h"
#include "engine/core/vector.h"

namespace foundation {

struct RandomExtension {
  // A point around the origin, nearer than 1; more of them lie near the middle. Draws the angle, then the distance.
  static core::Vector2 InsideUnitCircle(core::SeededRandom& random);
  static float Range(core::SeededRandom& random, float min, float max);  // one draw; 0 gives the greater end
};

}  // namespace foundation
