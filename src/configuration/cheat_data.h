#pragma once

namespace configuration {

// Values that developers set on their own installation, with the preferences that store them. Shipped builds
// have none.

struct TimeToLandBuffCheatData {
  static constexpr const char *EnabledKey = "timeToLandBuffEnabled",
                              *MinBuffOffsetKey = "minTimeToLandBuffOffset",
                              *MinNormalizedSwipeSpeedBufferedKey = "minNormalizedSwipeSpeedBuffered";

  bool Enabled = false;
  float MinTimeToLandBuffOffset = 0, MinNormalizeSpeedTimeToLandBuffered = 0;
};

// The curves by which the height of a ball is scored. Index 0 stands for the character's own curve. Matches
// get these values under the same keys.
struct BallHeightScoreCheatData {
  static constexpr const char *EnabledScoreByBallAbsoluteHeightKey = "enabledScoreByBallAbsoluteHeight",
                              *ScoreByBallRelativeHeightKey = "scoreByBallHeightCurveIndex",
                              *ScoreByBallAbsoluteHeightKey = "scoreByBallAbsoluteHeightCurveIndex";

  bool AbsoluteHeightEnabled = false;
  int32_t ScoreByBallRelativeHeightCurveIndex = 0, ScoreByBallAbsoluteHeightCurveIndex = 0;

  bool HasCheat() const {
    return AbsoluteHeightEnabled || ScoreByBallRelativeHeightCurveIndex > 0 ||
           ScoreByBallAbsoluteHeightCurveIndex > 0;
  }
};

}  // namespace configuration
