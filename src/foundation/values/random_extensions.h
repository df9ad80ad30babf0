#pragma once

#include "engine/core/random.h"
#include "engine/core/vector.h"

namespace foundation {

struct RandomExtension {
  // Returns a point less than 1 from the origin; near ones are more likely. Draws the angle, then the
  // distance.
  static core::Vector2 InsideUnitCircle(core::SeededRandom& random);
  static float Range(core::SeededRandom& random, float min, float max);  // draws once; a draw of 0 gives max
};

}  // namespace foundation
