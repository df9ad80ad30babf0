#pragma once

namespace match {

// Pauses between points, in seconds and in fixed steps.
struct IntermissionParameters {
  float IntermissionDuration, OfficialReviewDuration, NoReviewDuration, MatchEndIntermissionDuration;
  int32_t IntermissionTicks, OfficialReviewTicks, NoReviewTicks, MatchEndIntermissionTicks;

  static IntermissionParameters Standard(float fixedDeltaTime);
  static IntermissionParameters Onboard(float fixedDeltaTime);  // guided matches go on at once
};

}  // namespace match
