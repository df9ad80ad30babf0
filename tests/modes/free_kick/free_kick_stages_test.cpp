/*
 * Checks how stage data with text names becomes placements on the court, and how goals are counted
 * from outcome names. One test builds three stages together, a full one, one with a moving target
 * and an empty one, and so covers values, fallbacks and defaults.
 */
#include "modes/free_kick/free_kick_stages.h"

#include <gtest/gtest.h>

#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/rudara_court_properties.h"
#include "metagame/model/minigames/free_kick.h"

namespace modes {
namespace {

using metagame::FreeKickStageData;

TEST(FreeKickStages, PlaceObstaclesAndTargets) {
  const auto court = match::RudaraCourtProperties::Load(
      match::ContentReader(json::ParseFile("content/gameplay/court.json"), "court.json"));
  const core::Rect& singles = court->SinglesCourtRect();
  FreeKickStageData full;
  full.Obstacles.resize(3);
  full.Obstacles[0].ObstacleType = "bigWall";
  full.Obstacles[0].Position = "frontLeft";
  // The wall has this flag and moves vertically. The goalie lacks it and gets no movement type,
  // though its pattern is still read.
  full.Obstacles[0].HasMovement = true;
  full.Obstacles[1].ObstacleType = "goalieSquare";
  full.Obstacles[1].Position = "goalTopRight";
  full.Obstacles[1].MovementPattern = "lineTop";
  // An unknown type is no error but becomes a Pendulum.
  full.Obstacles[2].ObstacleType = "something new";
  full.Target = metagame::FreeKickTargetData{"goalBottomLeft", false, 0, 3};
  FreeKickStageData moving;
  moving.Target = metagame::FreeKickTargetData{"goalTopLeft", true, 2, 5};

  const auto stages = BuildFreeKickStages(std::array{full, moving, FreeKickStageData()}, *court);
  // Fatal, because the lines below index into the result.
  ASSERT_EQ(stages.size(), 3u);
  const FreeKickObstaclePlacement &wall = stages[0].Obstacles.at(0), &goalie = stages[0].Obstacles.at(1);
  EXPECT_EQ(wall.MovementType, FreeKickObstacleMovementType::Vertical);
  EXPECT_NEAR(wall.Position.x, -0.3f * singles.width, 1e-4f);
  EXPECT_NEAR(wall.Position.z, singles.YMax() - 6, 1e-4f);
  EXPECT_EQ(goalie.Type, FreeKickObstacleType::GoalieSquare);
  EXPECT_EQ(goalie.MovementType, FreeKickObstacleMovementType::None);
  EXPECT_EQ(goalie.GoalColumn, FreeKickGoalColumn::Right);
  EXPECT_EQ(goalie.GoalRow, FreeKickGoalRow::Top);
  EXPECT_EQ(goalie.GoaliePattern, FreeKickGoaliePattern::LineTop);
  EXPECT_NEAR(goalie.Position.z, singles.YMax() - 9, 1e-4f);
  EXPECT_EQ(stages[0].Obstacles.at(2).Type, FreeKickObstacleType::Pendulum);
  EXPECT_TRUE(stages[0].HasTarget);
  EXPECT_EQ(stages[0].TargetColumn, FreeKickGoalColumn::Left);
  // A moving target sets MovingTarget only, and HasTarget stays false.
  EXPECT_FALSE(stages[1].HasTarget);
  EXPECT_TRUE(stages[1].MovingTarget);
  EXPECT_EQ(stages[2].TargetScoreMultiplier, 1);

  // Upper and lower case matter: "goal" is not counted, which leaves 2 of 4.
  const metagame::FreeKickBallResultData balls[] = {{"Goal"}, {"TargetGoal"}, {"Miss"}, {"goal"}};
  EXPECT_EQ(CountScoredGoals(balls), 2);
}

}  // namespace
}  // namespace modes
