#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/vector.h"

namespace match {
class RudaraCourtProperties;
}
namespace metagame {
struct FreeKickBallResultData;
struct FreeKickStageData;
}  // namespace metagame

namespace modes {

// Where a stage's obstacles and target stand.

ENUM(FreeKickObstacleType, int32_t, Pendulum, BigWall, SmallWall, GoalieSquare)
ENUM(FreeKickObstacleMovementType, int32_t, None, Vertical, Pendulum, Squared)
ENUM(FreeKickGoalColumn, int32_t, Left, Center, Right)
ENUM(FreeKickGoalRow, int32_t, Bottom, Center, Top)
ENUM(FreeKickGoaliePattern, int32_t, SquaredFull, SquaredLeftHalf, SquaredRightHalf, LineTop, LineBottom)
ENUM(FreeKickGoalieDirection, int32_t, Left, Right)

struct FreeKickObstaclePlacement {
  FreeKickObstacleType Type;
  core::Vector3 Position;  // of walls and pendulums
  FreeKickObstacleMovementType MovementType;
  float MovementDuration, SwingAngle, VerticalDistance;
  bool InvertStart;
  FreeKickGoalColumn GoalColumn;  // of the goalie
  FreeKickGoalRow GoalRow;
  FreeKickGoaliePattern GoaliePattern;
  FreeKickGoalieDirection GoalieDirection;
};

struct FreeKickStagePlacement {
  std::vector<FreeKickObstaclePlacement> Obstacles;
  bool HasTarget = false;  // a target at rest, placed by TargetColumn and TargetRow; see also MovingTarget
  FreeKickGoalColumn TargetColumn = FreeKickGoalColumn::Center;
  FreeKickGoalRow TargetRow = FreeKickGoalRow::Center;
  bool MovingTarget = false;
  float TargetMovementTime = 0;
  int32_t TargetScoreMultiplier = 1;
};

std::vector<FreeKickStagePlacement> BuildFreeKickStages(std::span<const metagame::FreeKickStageData> stages,
                                                        const match::RudaraCourtProperties& court);

// Counts the goals among the balls shot so far, which is also the index of the match's current stage.
int32_t CountScoredGoals(std::span<const metagame::FreeKickBallResultData> balls);

// The football goal, which stands on the far baseline.
struct FreeKickGoal {
  float XMin = 0, XMax = 0, Z = 0, TopY = 0;

  static FreeKickGoal Of(const match::RudaraCourtProperties& court);

  // Returns where the middle of something of this size stands in a cell.
  float ColumnX(FreeKickGoalColumn column, float halfWidth) const;
  float RowY(FreeKickGoalRow row, float halfHeight) const;
};

}  // namespace modes
