/*
 * Extends a shot's initial horizontal direction in a straight line to the goal line and compares
 * the x it reaches with the goal's bounds. Drag and bounces play no part.
 */
#include "match/model/components/football_rules_component.h"

#include "match/model/football_court.h"

namespace match {

bool FootballRulesComponent::CheckIfBallHasReachedFootballGoal(core::Vector3 initialPosition,
                                                               core::Vector3 initialVelocity) const {
  if (initialVelocity.z == 0) return false;  // flies parallel to the goal lines
  const core::Rect& court = FootballCourt->CourtRect;
  // The rect's y is the world's z. The goal line is the one across z = 0 from the start.
  const float goalLine = initialPosition.z < 0 ? court.YMax() : court.YMin();
  // From x = 1, z = -10 with velocity x = 2, z = 20 and a goal line at 10: 1 + 2 / 20 * 20 = 3.
  const float x = initialPosition.x + initialVelocity.x / initialVelocity.z * (goalLine - initialPosition.z);
  return FootballCourt->GoalBounds.x <= x && x <= FootballCourt->GoalBounds.y;
}

}  // namespace match
