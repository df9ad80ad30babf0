/*
 * Formats the stroke conditions as one line of text; the values must stay in the order of the
 * numbers in the placeholders.
 */
#include "match/model/score_variables.h"

#include "engine/core/format.h"

namespace match {

std::string ScoreVariables::ToString() const {
  return core::FormatPositional(
      "[ScoreVariables] StrokeDistance {0:0.0000}, BallSpeedAtStrokePosition {1:0.0000}, BallHeight "
      "{2:0.0000}, "
      "BallRelativeHeight {3:0.0000}, HandicapTime {4:0.0000}, Accuracy {5:0.00}",
      {StrokeDistance, BallSpeedAtStrokePosition, BallHeight, BallRelativeHeight, HandicapTime, Accuracy});
}

}  // namespace match
