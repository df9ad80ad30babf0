#pragma once

namespace match {

// What the score of a ball is computed from, as its receiver meets it.
struct ScoreVariables {
  float StrokeDistance = 0;
  float BallSpeedAtStrokePosition = 0;
  float BallHeight = 0, BallRelativeHeight = 0;
  float HandicapTime = 0;
  float Accuracy = 0;

  std::string ToString() const;
};

}  // namespace match
