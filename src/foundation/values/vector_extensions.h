#pragma once

#include "engine/core/rect.h"

namespace foundation {

// Between the ground, where y stands for the world's z, and the world.
constexpr core::Vector3 To3DWithYOnZ(core::Vector2 v, float y3D = 0) { return {v.x, y3D, v.y}; }
constexpr core::Vector2 ToXZ(core::Vector3 v) { return {v.x, v.z}; }

// Counterclockwise, in radians.
inline core::Vector2 Rotate2D(core::Vector2 v, float angle) {
  const float sine = core::Sin(angle), cosine = core::Cos(angle);
  return {v.x * cosine - v.y * sine, v.y * cosine + v.x * sine};
}

// From the gaps on both axes, negative ones too: 0 only at the corners, and more than the straight way beside
// an edge.
inline float Distance(const core::Rect& rect, core::Vector2 point) {
  const core::Vector2 gap = Max(rect.Min() - point, point - rect.Max());
  return gap.Magnitude();
}

}  // namespace foundation
