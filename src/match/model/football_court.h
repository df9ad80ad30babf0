#pragma once

#include "engine/core/rect.h"

namespace match {

struct FootballGameplay {
  int32_t GoalScoreMultiplier = 0;  // points for a goal
};

// The court as a football pitch: a goal in the middle of either end.
struct FootballCourt {
  core::Rect CourtRect;
  core::Vector2 GoalBounds;  // the posts' x
};

}  // namespace match
