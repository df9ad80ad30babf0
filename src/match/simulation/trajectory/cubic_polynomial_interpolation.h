#pragma once

#include "engine/core/vector.h"

namespace match {

// The cubic through four points: p0 at 0, p1 at a, p2 at b and p3 at 1.
class CubicPolynomialInterpolation {
 public:
  CubicPolynomialInterpolation(float a, float b, core::Vector3 p0, core::Vector3 p1, core::Vector3 p2,
                               core::Vector3 p3)
      : _times{0, a, b, 1}, _points{p0, p1, p2, p3} {}

  core::Vector3 Get(float time) const;
  void ScalePositionsVerticalAxis(float scale) {
    for (core::Vector3& point : _points) point.y *= scale;
  }

 private:
  std::array<float, 4> _times;
  std::array<core::Vector3, 4> _points;
};

}  // namespace match
