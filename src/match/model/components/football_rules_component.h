#pragma once

#include "engine/core/vector.h"

namespace match {

struct FootballGameplay;
struct FootballCourt;

struct FootballRulesComponent {
  std::shared_ptr<const match::FootballGameplay> FootballGameplay;
  std::shared_ptr<const match::FootballCourt> FootballCourt;

  // Whether a ball that leaves from here crosses the goal line between the posts, as seen from above.
  bool CheckIfBallHasReachedFootballGoal(core::Vector3 initialPosition, core::Vector3 initialVelocity) const;
};

}  // namespace match
