#pragma once

#include "engine/core/vector.h"

namespace match {

struct FootballGameplay;
struct FootballCourt;

struct FootballRulesComponent {
  std::shared_ptr<const match::FootballGameplay> FootballGameplay;
  std::shared_ptr<const match::FootballCourt> FootballCourt;

  // Whether a ball that starts like this crosses the goal line between the posts, at whatever height.
  bool CheckIfBallHasReachedFootballGoal(core::Vector3 initialPosition, core::Vector3 initialVelocity) const;
};

}  // namespace match
