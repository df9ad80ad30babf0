/*
 * Turns draws of a seeded generator into points and numbers; each draw advances the caller's
 * generator.
 */
#include "foundation/values/random_extensions.h"

#include "engine/core/numbers.h"

namespace foundation {

core::Vector2 RandomExtension::InsideUnitCircle(core::SeededRandom& random) {
  const float angle = static_cast<float>(random.NextDouble()) * core::kPi * 2;
  const auto distance = static_cast<float>(random.NextDouble());
  return {core::Cos(angle) * distance, core::Sin(angle) * distance};
}

float RandomExtension::Range(core::SeededRandom& random, float min, float max) {
  const auto share = static_cast<float>(random.NextDouble());
  // With min 2 and max 6, a draw of 0.25 gives 0.5 + 4.5 = 5.
  return share * min + (1 - share) * max;
}

}  // namespace foundation
