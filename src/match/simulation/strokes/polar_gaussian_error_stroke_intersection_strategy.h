#pragma once

#include "engine/core/rect.h"
#include "match/simulation/strokes/polar_gaussian_error_stroke_strategy.h"

namespace match {

// Like its base class, but knows the area in which the stroke should land. AlwaysIntersect moves a landing
// point outside the area to one inside that the error could have reached. SecondTry doesn't change the
// landing point.
class PolarGaussianErrorStrokeIntersectionStrategy final : public PolarGaussianErrorStrokeStrategy {
 public:
  enum class IntersectionMode : int32_t { SecondTry, AlwaysIntersect };

  PolarGaussianErrorStrokeIntersectionStrategy(const GameplayParameters& configParameters,
                                               const ITrajectoryMath& trajectoryMath,
                                               const WorldConstants& constants, IntersectionMode mode)
      : PolarGaussianErrorStrokeStrategy(configParameters, trajectoryMath, constants, 2000), _mode(mode) {}

  void SetInboundsRect(const core::Rect& inboundsRect) { _inboundsRect = inboundsRect; }  // before each use

 private:
  core::Vector3 Correct(core::Vector3 landing, core::Vector3 aim, float largestError,
                        core::SeededRandom& random) const override;

  const IntersectionMode _mode;
  core::Rect _inboundsRect;
};

}  // namespace match
