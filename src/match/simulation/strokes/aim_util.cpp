/*
 * Draws random aim errors and relates distances to probabilities. CDF and GetChance both rest on
 * ERF, and GetXForCDF inverts CDF by search.
 */
#include "match/simulation/strokes/aim_util.h"

#include "engine/core/numbers.h"

namespace match::AimUtil {

float GetErrorWithStdDev(float standardDeviation, core::SeededRandom& random) {
  const float draw = static_cast<float>(random.NextDouble());
  const float uniform = draw * 0.01f + (1 - draw) * 1;  // never 0, so that the radius stays bounded
  // A draw of 0 gives radius 0. A draw close to 1 brings uniform to about 0.01, and sqrt(9.21) *
  // 0.8171 is about 2.48 deviations.
  return std::sqrt(-2 * core::Log(uniform)) * 0.8171f * standardDeviation;
}

float ERF(float x) {
  // The polynomial fits only x >= 0. The error function is odd, so negative values are mirrored.
  if (x < 0) return -ERF(-x);
  const float t = 1 / (1 + 0.3275911f * x);
  const float t2 = t * t, t3 = t2 * t, t4 = t3 * t, t5 = t4 * t;
  const float polynomial =
      0.2548296f * t - 0.28449672f * t2 + 1.4214138f * t3 - 1.453152f * t4 + 1.0614054f * t5;
  return 1 - polynomial * core::Exp(-x * x);
}

float CDF(float stdDeviation, float x) { return (ERF(x / (stdDeviation * 1.4142135f)) + 1) * 0.5f; }

float GetXForCDF(float stdDeviation, float expected, int maxDepth) {
  float x = 0, reached = CDF(stdDeviation, 0);
  for (int i = 0; i < maxDepth && std::abs(expected - reached) > 0.01f; ++i) {
    // The steps shrink to 1, 1/2, 1/3 of the deviation and so on. For a deviation of 1 and an
    // expected 0.9, x goes to 1, 1.5 and then 1.167.
    x += stdDeviation * core::Sign(expected - reached) / static_cast<float>(i + 1);
    reached = CDF(stdDeviation, x);
  }
  return x;
}

float GetChance(float k, float validSpace, float cursorSpeed) { return ERF(k * validSpace / cursorSpeed); }

}  // namespace match::AimUtil
