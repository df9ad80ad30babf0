#pragma once

#include "match/simulation/config/named_curve.h"

namespace match {

class ContentReader;

// Curves that rate a character's stroke by where and how they meet the ball. Each character uses one curve of
// each vector, chosen by index.
class CharacterCurveParameters {
 public:
  explicit CharacterCurveParameters(const ContentReader& in);

  std::vector<core::Curve> ScoreByBallSpeed, ScoreByBallDistance;
  // These curves have names, because developers can choose others than the character's.
  std::vector<NamedCurve> ScoreByBallRelativeHeight, ScoreByBallAbsoluteHeight;
  std::vector<core::Curve> NormalizedScoreByNormalizedHandicapTime;
};

}  // namespace match
