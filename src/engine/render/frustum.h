/*
 * Tests boxes against the six planes of a view, which come from its matrix: the last row plus and
 * minus each of the other three.
 */
#pragma once

#include "engine/core/matrix.h"
#include "engine/core/rect.h"

namespace render {

// What a view shows: the space inside six planes.
class Frustum {
 public:
  explicit Frustum(const core::Matrix4x4& m) {
    for (int i = 0; i < 6; ++i) {
      const float sign = i % 2 ? -1.f : 1.f;
      const int row = i / 2;
      _planes[size_t(i)] = {m(3, 0) + sign * m(row, 0), m(3, 1) + sign * m(row, 1),
                            m(3, 2) + sign * m(row, 2), m(3, 3) + sign * m(row, 3)};
    }
  }
  bool Sees(const core::Bounds& bounds) const {
    const auto [x, y, z] = bounds.extents;
    return std::ranges::all_of(_planes, [&](const core::Vector4& p) {
      // The box's half size along the plane's normal. Planes needn't be normalized, as both sides
      // scale alike. Only a box wholly behind one plane is rejected, so some boxes outside near a
      // corner still pass.
      const float reach = std::abs(p.x) * x + std::abs(p.y) * y + std::abs(p.z) * z;
      return p.x * bounds.center.x + p.y * bounds.center.y + p.z * bounds.center.z + p.w >= -reach;
    });
  }

 private:
  std::array<core::Vector4, 6> _planes;
};

}  // namespace render
