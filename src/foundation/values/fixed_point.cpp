/*
 * Scales a float by 256 and checks its size before the cast to an integer.
 */
#include "foundation/values/fixed_point.h"

#include "engine/core/log.h"

namespace foundation {

int64_t FixedPoint::ToFixed(float value) {
  const double scaled = std::nearbyint(static_cast<double>(value * 256));
  if (std::abs(scaled) <= static_cast<double>(MaxFixedPoint)) {
    const auto fixed = static_cast<int64_t>(scaled);
    // The limit rounds up to 2^62 as a double, so 2^62 itself gets this far.
    if (std::abs(fixed) <= MaxFixedPoint) return fixed;
  }
  logging::Error("Floating point {value} overflows when converted to fixed point", {value});
  return 1;
}

}  // namespace foundation
