#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/vector.h"

namespace match {
class RudaraCourtProperties;
}

namespace modes {

// A stage as the match's data describe it.

struct FreeKickObstacleData {
  std::string ObstacleType, Position;
  bool HasMovement = false;
  float MovementTime = 0;  // seconds
  float SwingAngle = 0, VerticalDistance = 0;
  bool InvertStart = false;
  std::string MovementPattern, Direction;
};

struct FreeKickTargetData {
  std::string Position;
  bool MovingTarget = false;
  float MovementTime = 0;
  int32_t ScoreMultiplier = 0;
};

struct FreeKickStageData {
  std::vector<FreeKickObstacleData> Obstacles;
  std::optional<FreeKickTargetData> Target;
};

// Where everything of a stage stands.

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
  bool HasTarget = false;  // at rest in its cell of the goal
  FreeKickGoalColumn TargetColumn = FreeKickGoalColumn::Center;
  FreeKickGoalRow TargetRow = FreeKickGoalRow::Center;
  bool MovingTarget = false;
  float TargetMovementTime = 0;
  int32_t TargetScoreMultiplier = 1;
};

std::vector<FreeKickStagePlacement> BuildFreeKickStages(std::span<const FreeKickStageData> stages,
                                                        const match::RudaraCourtProperties& court);

// Of the outcomes of the balls shot so far: the stage at which a match goes on.
int32_t CountScoredGoals(std::span<const std::string> outcomes);

}  // namespace modes
