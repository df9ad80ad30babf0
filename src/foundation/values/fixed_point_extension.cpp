/*
 * Rounds to 256ths and tests the size before the cast; NaN fails the test too and ends in the
 * error.
 */
#include "foundation/values/fixed_point_extension.h"

#include "engine/core/log.h"

namespace foundation {

int64_t ToFixed(float value) {
  const double fixed = std::nearbyint(static_cast<double>(value * 256));
  if (std::abs(fixed) < 0x1p62) return static_cast<int64_t>(fixed);
  logging::Error("Floating point {value} overflows when converted to fixed point", {value});
  return 1;
}

}  // namespace foundation
