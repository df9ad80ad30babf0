/*
 * Declares the shared frame for strokes with a random error. The two public methods are final and
 * both end in the private Randomize, so a subclass can influence a stroke only through its seed
 * offset and by overriding Correct, which runs after the error is drawn and before the velocity is
 * computed.
 */
#pragma once

#include "match/simulation/strokes/stroke_randomization_strategy.h"

namespace core {
class SeededRandom;
}

namespace match {

class GameplayParameters;
class ITrajectoryMath;
class WorldConstants;

// Draws an error in any direction, with a Gaussian distance of at most two standard deviations. The
// constructor's arguments must outlive the strategy.
class PolarGaussianErrorStrokeStrategy : public IStrokeRandomizationStrategy {
 public:
  // The offset of 1000 differs from the 2000 that PolarGaussianErrorStrokeIntersectionStrategy
  // passes, so for equal seeds the two strategies start their generators differently. Changing it
  // changes every drawn error.
  PolarGaussianErrorStrokeStrategy(const GameplayParameters& configParameters,
                                   const ITrajectoryMath& trajectoryMath, const WorldConstants& constants)
      : PolarGaussianErrorStrokeStrategy(configParameters, trajectoryMath, constants, 1000) {}

  PolarRandomizedAim InitialVelocityDependOnStrokeSpeed(float ballScore, float normalizedInputSpeed,
                                                        core::Vector3 strokePoint,
                                                        core::Vector3 targetPosition, float timeToLand,
                                                        int32_t seed, int32_t strokeSeed) const final;
  PolarRandomizedAim InitialVelocity(float ballScore, core::Vector3 strokePoint, core::Vector3 targetPosition,
                                     float timeToLand, int32_t seed, int32_t strokeSeed) const final;

 protected:
  PolarGaussianErrorStrokeStrategy(const GameplayParameters& configParameters,
                                   const ITrajectoryMath& trajectoryMath, const WorldConstants& constants,
                                   int32_t randomSeedOffset)
      : _configParameters(configParameters),
        _trajectoryMath(trajectoryMath),
        _constants(constants),
        _randomSeedOffset(randomSeedOffset) {}

  // Lets subclasses change a drawn landing point.
  virtual core::Vector3 Correct(core::Vector3 landing, core::Vector3 aim, float largestError,
                                core::SeededRandom& random) const;

 private:
  // Takes the deviation as already chosen: by score alone, or by score times a factor for the
  // swipe's speed. For example, 0.5 * 1.4 = 0.7 allows errors up to 1.4.
  PolarRandomizedAim Randomize(float standardDeviation, core::Vector3 strokePoint,
                               core::Vector3 targetPosition, float timeToLand, int32_t seed,
                               int32_t strokeSeed) const;

  const GameplayParameters& _configParameters;
  const ITrajectoryMath& _trajectoryMath;
  const WorldConstants& _constants;
  const int32_t _randomSeedOffset;
};

}  // namespace match
