/*
 * Loads movement and camera tuning from content and turns the movement angles into cosines once,
 * at construction.
 */
#include "match/simulation/config/visual_parameters.h"

#include "engine/core/functions.h"
#include "match/simulation/config/content_reader.h"

namespace match {

PlayerMovementVisualParameters::PlayerMovementVisualParameters(const ContentReader& in)
    : SideShortDistanceThreshold(in.GetFloat("sideShortDistance")),
      BackwardShortDistanceThreshold(in.GetFloat("backwardShortDistance")) {
  // backwardAngle spans both sides of straight back, hence the half. With 90 and a sideAngle of
  // 45, the cosines are those of 135 and 90 degrees, about -0.71 and 0.
  const float backward = in.GetFloat("backwardAngle") * 0.5f, side = in.GetFloat("sideAngle");
  constexpr float radians = 0.017453292f;
  BackwardAngleThresholdCos = core::Cos((180 - backward) * radians);
  SideAngleThresholdCos = core::Cos((180 - (backward + side)) * radians);
}

CameraParameters::CameraParameters(const ContentReader& in)
    : FollowLerpSpeed(in.GetFloat("followLerpSpeed")), LookLerpSpeed(in.GetFloat("lookLerpSpeed")) {}

}  // namespace match
