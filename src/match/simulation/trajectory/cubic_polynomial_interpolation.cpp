/*
 * Sums the four points with Lagrange weights, each 1 at its own time and 0 at the other three,
 * which requires four different times.
 */
#include "match/simulation/trajectory/cubic_polynomial_interpolation.h"

namespace match {

core::Vector3 CubicPolynomialInterpolation::Get(float time) const {
  core::Vector3 sum;
  for (size_t i = 0; i < 4; ++i) {
    float weight = 1;
    for (size_t j = 0; j < 4; ++j) {
      if (j != i) weight *= (time - _times[j]) / (_times[i] - _times[j]);
    }
    sum += _points[i] * weight;
  }
  return sum;
}

}  // namespace match
