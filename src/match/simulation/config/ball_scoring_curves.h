#pragma once

#include "engine/core/curve.h"

namespace match {

class CharacterCurveParameters;
struct BallScoringAttributes;

// The curves by which one character scores a ball. An empty curve counts 0.
struct BallScoringCurves {
  core::Curve ScoreByBallSpeedCurve, ScoreByBallRelativeHeightCurve, ScoreByBallAbsoluteHeightCurve,
      ScoreByBallDistanceCurve, NormalizedScoreByNormalizedHandicapTimeCurve;

  BallScoringCurves() = default;
  // Picks the character's curves. A negative index gives none, and so does a height that isn't there; any
  // other unknown index is an error.
  BallScoringCurves(const CharacterCurveParameters& curves, const BallScoringAttributes& attributes);
};

}  // namespace match
