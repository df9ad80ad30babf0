#pragma once

#include "engine/core/vector.h"

namespace match {

// A player's run in a straight line.
struct MovementComponent {
  core::Vector3 ParametricInitialPosition;
  float ParametricTime = 0;
  core::Vector3 TargetPosition;
  float Speed = 0;

  core::Vector3 Direction() const { return (TargetPosition - ParametricInitialPosition).Normalized(); }
  float TimeToReachParametricTarget() const {
    return core::Distance(ParametricInitialPosition, TargetPosition) / Speed;
  }
};

}  // namespace match
