#pragma once

#include "engine/core/random.h"
#include "engine/core/vector.h"

// Client and server draw a stroke's error with these: the number and order of draws matter.
namespace foundation {

// The radius is the draw itself, so points gather towards the centre.
inline core::Vector2 InsideUnitCircle(core::SeededRandom& random) {
  const float angle = static_cast<float>(random.NextDouble()) * core::kPi * 2;
  const float radius = static_cast<float>(random.NextDouble());
  return {core::Cos(angle) * radius, core::Sin(angle) * radius};
}

// A draw of 0 gives max, one near 1 min.
inline float Range(core::SeededRandom& random, float min, float max) {
  const float draw = static_cast<float>(random.NextDouble());
  return draw * min + (1 - draw) * max;
}

}  // namespace foundation
