#pragma once

namespace match {

// The conditions under which a player strikes the ball, from which the ball's score is computed.
struct ScoreVariables {
  float StrokeDistance = 0;
  float BallSpeedAtStrokePosition = 0;
  float BallHeight = 0, BallRelativeHeight = 0;
  float HandicapTime = 0;
  float Accuracy = 0;

  std::string ToString() const;
};

}  // namespace match
