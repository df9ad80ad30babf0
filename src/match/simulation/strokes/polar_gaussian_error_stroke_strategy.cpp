/*
 * Adds a reproducible random error to a stroke's target and computes the velocity that takes the
 * ball there. Both public methods only choose the standard deviation; Randomize then seeds a
 * generator, draws distance and direction, lets Correct adjust the landing point, and solves for
 * the velocity last. Each call makes its own generator, so results don't depend on earlier calls,
 * but reordering the draws would change every stroke.
 */
#include "match/simulation/strokes/polar_gaussian_error_stroke_strategy.h"

#include "match/simulation/config/gameplay_parameters.h"
#include "match/simulation/strokes/aim_util.h"
#include "match/simulation/trajectory/trajectory_math.h"

namespace match {

using core::Vector2;
using core::Vector3;

PolarRandomizedAim PolarGaussianErrorStrokeStrategy::InitialVelocityDependOnStrokeSpeed(
    float ballScore, float normalizedInputSpeed, Vector3 strokePoint, Vector3 targetPosition,
    float timeToLand, int32_t seed, int32_t strokeSeed) const {
  return Randomize(_configParameters.RadialErrorByScore(ballScore) *
                       _configParameters.RadialErrorMultiplierBySwipeNormalizedSpeed(normalizedInputSpeed),
                   strokePoint, targetPosition, timeToLand, seed, strokeSeed);
}

PolarRandomizedAim PolarGaussianErrorStrokeStrategy::InitialVelocity(float ballScore, Vector3 strokePoint,
                                                                     Vector3 targetPosition, float timeToLand,
                                                                     int32_t seed, int32_t strokeSeed) const {
  return Randomize(_configParameters.RadialErrorByScore(ballScore), strokePoint, targetPosition, timeToLand,
                   seed, strokeSeed);
}

PolarRandomizedAim PolarGaussianErrorStrokeStrategy::Randomize(float standardDeviation, Vector3 strokePoint,
                                                               Vector3 targetPosition, float timeToLand,
                                                               int32_t seed, int32_t strokeSeed) const {
  core::SeededRandom random(static_cast<int32_t>(  // unsigned, as the sum may wrap around
      static_cast<uint32_t>(seed) + static_cast<uint32_t>(strokeSeed) +
      static_cast<uint32_t>(_randomSeedOffset)));
  const float largestError = 2 * standardDeviation;
  // One redraw, then a cap. With a deviation of 0.5 the limit is 1: draws of 1.3 and then 1.1 give
  // an error of 1.
  float radius = AimUtil::GetErrorWithStdDev(standardDeviation, random);
  if (radius > largestError) radius = AimUtil::GetErrorWithStdDev(standardDeviation, random);
  const float error = std::min(largestError, radius);

  const float angle = static_cast<float>(random.NextDouble()) * core::kPi * 2;
  // Normalizing cancels this length, but its draw still advances the generator, which Correct may
  // go on to use.
  const float length = static_cast<float>(random.NextDouble());
  const Vector2 displacement =
      Vector2{core::Cos(angle) * length, core::Sin(angle) * length}.Normalized() * error;
  const Vector2 forward{0, strokePoint.z < 0 ? 1.f : -1.f};

  PolarRandomizedAim aim;
  // Rand keeps the drawn distance before the cap, RadialError the one applied. Neither they nor
  // the angle reflect a later move by Correct.
  aim.RandomPolar.Rand = radius;
  aim.RandomPolar.C = standardDeviation;
  aim.RandomPolar.RadialError = error;
  aim.RandomPolar.SignedAngleFromForwardDirection = core::SignedAngle(displacement, forward);
  aim.TargetPosition = Correct(targetPosition + Vector3{displacement.x, 0, displacement.y}, targetPosition,
                               largestError, random);
  // Must follow Correct, so that the velocity leads to the final landing point.
  aim.StrokeVelocity =
      _trajectoryMath.GetWorldSpaceInitialVelocity(_constants, strokePoint, aim.TargetPosition, timeToLand);
  return aim;
}

Vector3 PolarGaussianErrorStrokeStrategy::Correct(Vector3 landing, Vector3, float,
                                                  core::SeededRandom&) const {
  return landing;
}

}  // namespace match
