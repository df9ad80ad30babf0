#pragma once

#include "engine/core/curve.h"

namespace match {

class CharacterCurveParameters;
struct BallScoringAttributes;

// The curves that rate how well one character can strike a ball. An empty curve gives 0.
struct BallScoringCurves {
  core::Curve ScoreByBallSpeedCurve, ScoreByBallRelativeHeightCurve, ScoreByBallAbsoluteHeightCurve,
      ScoreByBallDistanceCurve, NormalizedScoreByNormalizedHandicapTimeCurve;

  BallScoringCurves() = default;
  // Picks the character's curves. A negative index gives an empty curve, as does an unknown index of a height
  // curve. Any other unknown index throws.
  BallScoringCurves(const CharacterCurveParameters& curves, const BallScoringAttributes& attributes);
};

}  // namespace match
