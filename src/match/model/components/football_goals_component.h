#pragma once

namespace match {

struct FootballGoalsComponent {
  int32_t GoalsTeamA = 0, GoalsTeamB = 0;

  // The points that the goals are worth, never more than the team has.
  int32_t GoalScoreTeamA(int32_t goalScoreMultiplier, int32_t totalPoints) const {
    return std::min(goalScoreMultiplier * GoalsTeamA, totalPoints);
  }
  int32_t GoalScoreTeamB(int32_t goalScoreMultiplier, int32_t totalPoints) const {
    return std::min(goalScoreMultiplier * GoalsTeamB, totalPoints);
  }
};

}  // namespace match
