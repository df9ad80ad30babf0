/*
 * Describes a hit on a ground target and derives its points.
 */
#pragma once

#include "engine/core/vector.h"
#include "match/model/ground_target_type.h"
#include "match/model/stroke_strength.h"

namespace match {

struct TargetHitEventComponent {
  core::Vector3 HitPosition;
  int32_t BasePoints = 0;
  match::StrokeStrength StrokeStrength{};
  GroundTargetType TargetType{};

  // The enum's number is the multiplier, so renumbering StrokeStrength changes scores. A value of
  // 3 turns 10 base points into 30.
  int32_t GetTotalPoints() const { return BasePoints * static_cast<int32_t>(StrokeStrength); }
};

}  // namespace match
