#pragma once

#include "engine/core/rect.h"

namespace match {

// Any shape on the ground, cut into triangles. Points are (x, z); seen from above each triangle runs
// clockwise.
class GroundArea {
 public:
  using Triangle = std::array<core::Vector2, 3>;
  using Contour = std::vector<core::Vector2>;

  // What lies inside all of these outlines, which may cross themselves.
  static GroundArea Inside(std::span<const Contour> outlines);
  // The same without what lies inside `hole`.
  static GroundArea InsideExcept(std::span<const Contour> outlines, const Contour& hole);

  const std::vector<Triangle>& Triangles() const { return _triangles; }
  float Size() const;

 private:
  std::vector<Triangle> _triangles;
};

}  // namespace match
