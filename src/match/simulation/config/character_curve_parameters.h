#pragma once

#include "engine/core/curve.h"

namespace match {

class ContentReader;

// How a character scores a stroke by where and how it meets the ball. Characters pick from each family by
// index.
class CharacterCurveParameters {
 public:
  explicit CharacterCurveParameters(const ContentReader& in);

  std::vector<core::Curve> ScoreByBallSpeed, ScoreByBallDistance, ScoreByBallRelativeHeight,
      ScoreByBallAbsoluteHeight, NormalizedScoreByNormalizedHandicapTime;
};

}  // namespace match
