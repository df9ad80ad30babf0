#pragma once

#include "match/simulation/config/named_curve.h"

namespace match {

class ContentReader;

// How a character scores a stroke by where and how it meets the ball. Characters pick from each family by
// index.
class CharacterCurveParameters {
 public:
  explicit CharacterCurveParameters(const ContentReader& in);

  std::vector<core::Curve> ScoreByBallSpeed, ScoreByBallDistance;
  std::vector<NamedCurve> ScoreByBallRelativeHeight, ScoreByBallAbsoluteHeight;  // developers choose others
  std::vector<core::Curve> NormalizedScoreByNormalizedHandicapTime;
};

}  // namespace match
