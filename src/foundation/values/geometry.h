#pragma once

#include "engine/core/rect.h"

namespace foundation {

inline core::Vector2 Rotate2D(core::Vector2 vector, float radians) {
  const float cosine = std::cos(radians), sine = std::sin(radians);
  return {vector.x * cosine - vector.y * sine, vector.y * cosine + vector.x * sine};
}

// Not the usual distance: each axis counts from the nearer side, also inside the rectangle, so that only
// corners are at 0.
inline float Distance(const core::Rect& rect, core::Vector2 point) {
  return core::Vector2{std::max(rect.x - point.x, point.x - rect.XMax()),
                       std::max(rect.y - point.y, point.y - rect.YMax())}
      .Magnitude();
}

}  // namespace foundation
