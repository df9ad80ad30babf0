#pragma once

namespace match {

class ContentReader;

// When a character side-steps or walks backwards instead of turning.
struct PlayerMovementVisualParameters {
  explicit PlayerMovementVisualParameters(const ContentReader& in);

  float SideShortDistanceThreshold, BackwardShortDistanceThreshold;  // metres
  float BackwardAngleThresholdCos, SideAngleThresholdCos;
};

struct CameraParameters {
  explicit CameraParameters(const ContentReader& in);

  float FollowLerpSpeed, LookLerpSpeed;
};

}  // namespace match
