#pragma once

#include "engine/core/vector.h"
#include "match/model/components/random_polar_input_type_component.h"

namespace match {

// Where a stroke really goes.
struct PolarRandomizedAim {
  core::Vector3 TargetPosition;
  core::Vector3 StrokeVelocity;  // lands there after the stroke's time to land
  RandomPolarInputTypeComponent RandomPolar;
};

// Picks a stroke's random error, the offset from the aim to the landing point: the better the ball's score,
// the smaller the error. Client and server pick the same error, because only the arguments decide. `seed` is
// the match's seed, `strokeSeed` the player's.
class IStrokeRandomizationStrategy {
 public:
  virtual ~IStrokeRandomizationStrategy() = default;

  virtual PolarRandomizedAim InitialVelocityDependOnStrokeSpeed(float ballScore, float normalizedInputSpeed,
                                                                core::Vector3 strokePoint,
                                                                core::Vector3 targetPosition,
                                                                float timeToLand, int32_t seed,
                                                                int32_t strokeSeed) const = 0;
  virtual PolarRandomizedAim InitialVelocity(float ballScore, core::Vector3 strokePoint,
                                             core::Vector3 targetPosition, float timeToLand, int32_t seed,
                                             int32_t strokeSeed) const = 0;
};

}  // namespace match
