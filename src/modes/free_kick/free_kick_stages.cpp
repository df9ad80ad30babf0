/*
 * Translates the stage data, in which types, places and patterns are texts, into typed placements,
 * and works out the goal's measures from the court. BuildFreeKickStages sends each obstacle
 * through Place, which looks its texts up in small tables. Walls and pendulums get court positions
 * here, while goalies and targets get only a cell of the goal. That cell becomes coordinates
 * later, through ColumnX and RowY, when the props are set up.
 */
#include "modes/free_kick/free_kick_stages.h"

#include "match/simulation/config/rudara_court_properties.h"
#include "metagame/model/minigames/free_kick.h"

namespace modes {

using metagame::FreeKickObstacleData;

namespace {

// Returns the value listed for a text, or the last entry's if the text is unknown.
template <class T, size_t N>
const T& Map(const std::pair<std::string_view, T> (&table)[N], std::string_view text) {
  // The order of a table matters because its last entry is the fallback. A new entry must go
  // before it unless it is meant to become the default.
  for (const auto& [name, value] : table)
    if (name == text) return value;
  return table[N - 1].second;
}

// Texts that name no cell, such as "frontLeft", give the centre of the goal.
std::pair<FreeKickGoalColumn, FreeKickGoalRow> MapGoalGrid(std::string_view position) {
  using Column = FreeKickGoalColumn;
  using Row = FreeKickGoalRow;
  static constexpr std::pair<std::string_view, std::pair<Column, Row>> cells[] = {
      {"goalTopLeft", {Column::Left, Row::Top}},           {"goalTopCenter", {Column::Center, Row::Top}},
      {"goalTopRight", {Column::Right, Row::Top}},         {"goalCenterLeft", {Column::Left, Row::Center}},
      {"goalCenterRight", {Column::Right, Row::Center}},   {"goalBottomLeft", {Column::Left, Row::Bottom}},
      {"goalBottomCenter", {Column::Center, Row::Bottom}}, {"goalBottomRight", {Column::Right, Row::Bottom}},
      {"goalCenter", {Column::Center, Row::Center}}};
  return Map(cells, position);
}

// An unknown place becomes backCenter, 9 metres in front of the goal.
core::Vector3 MapObstaclePosition(std::string_view position, const core::Rect& court) {
  // Offset from the middle as a fraction of the court's width, and distance from the goal in metres.
  static constexpr std::pair<std::string_view, std::pair<float, float>> places[] = {
      {"backLeft", {-0.3f, 9}},  {"backRight", {0.3f, 9}}, {"frontLeft", {-0.3f, 6}}, {"frontCenter", {0, 6}},
      {"frontRight", {0.3f, 6}}, {"goalCenter", {0, 0}},   {"backCenter", {0, 9}}};
  const auto [side, distance] = Map(places, position);
  // The rectangle's y axis is the z axis of the scene. On a court with x -4 and width 8, frontLeft
  // gives -4 + 0.2 * 8 = -2.4 across, 6 metres before the far baseline.
  return {court.x + (0.5f + side) * court.width, 0, court.YMax() - distance};
}

FreeKickObstacleType MapObstacleType(std::string_view type) {
  using enum FreeKickObstacleType;
  static constexpr std::pair<std::string_view, FreeKickObstacleType> types[] = {
      {"bigWall", BigWall}, {"smallWall", SmallWall}, {"goalieSquare", GoalieSquare}, {"pendulum", Pendulum}};
  return Map(types, type);
}

// The data says only whether an obstacle moves, and its type decides how. A goalie without
// movement gets None, which makes it stand in its cell.
FreeKickObstacleMovementType MapMovementType(const FreeKickObstacleData& obstacle) {
  using enum FreeKickObstacleMovementType;
  if (!obstacle.HasMovement) return None;
  if (obstacle.ObstacleType == "pendulum") return Pendulum;
  return obstacle.ObstacleType == "goalieSquare" ? Squared : Vertical;
}

// SquaredFull is listed last so that an unknown pattern patrols the whole goal.
FreeKickGoaliePattern MapGoaliePattern(std::string_view pattern) {
  using enum FreeKickGoaliePattern;
  static constexpr std::pair<std::string_view, FreeKickGoaliePattern> patterns[] = {
      {"squaredLeftHalf", SquaredLeftHalf},
      {"squaredRightHalf", SquaredRightHalf},
      {"lineTop", LineTop},
      {"lineBottom", LineBottom},
      {"squaredFull", SquaredFull}};
  return Map(patterns, pattern);
}

FreeKickObstaclePlacement Place(const FreeKickObstacleData& obstacle, const core::Rect& court) {
  // The same text is looked up both as a goal cell and as a place on the court. One of the two may
  // be just a fallback, which does no harm, as goalies use the cell and the other obstacles use
  // Position.
  const auto [column, row] = MapGoalGrid(obstacle.Position);
  return {.Type = MapObstacleType(obstacle.ObstacleType),
          .Position = MapObstaclePosition(obstacle.Position, court),
          .MovementType = MapMovementType(obstacle),
          .MovementDuration = obstacle.MovementTime,
          .SwingAngle = obstacle.SwingAngle,
          .VerticalDistance = obstacle.VerticalDistance,
          .InvertStart = obstacle.InvertStart,
          .GoalColumn = column,
          .GoalRow = row,
          .GoaliePattern = MapGoaliePattern(obstacle.MovementPattern),
          .GoalieDirection =
              obstacle.Direction == "left" ? FreeKickGoalieDirection::Left : FreeKickGoalieDirection::Right};
}

}  // namespace

std::vector<FreeKickStagePlacement> BuildFreeKickStages(std::span<const metagame::FreeKickStageData> stages,
                                                        const match::RudaraCourtProperties& court) {
  std::vector<FreeKickStagePlacement> placements;
  for (const metagame::FreeKickStageData& stage : stages) {
    // The placement is added before the target is looked at, so every stage keeps its index even
    // without a target.
    FreeKickStagePlacement& placement = placements.emplace_back();
    for (const FreeKickObstacleData& obstacle : stage.Obstacles)
      placement.Obstacles.push_back(Place(obstacle, court.SinglesCourtRect()));
    // Without a target the defaults stay: no target and a multiplier of 1.
    if (!stage.Target) continue;
    const metagame::FreeKickTargetData& target = *stage.Target;
    // A target at rest needs a position. The moving one excludes it, so at most one of the two
    // flags is set.
    placement.HasTarget = !target.MovingTarget && !target.Position.empty();
    std::tie(placement.TargetColumn, placement.TargetRow) = MapGoalGrid(target.Position);
    placement.MovingTarget = target.MovingTarget;
    placement.TargetMovementTime = target.MovementTime;
    placement.TargetScoreMultiplier = target.ScoreMultiplier;
  }
  return placements;
}

// Counts a goal through the target like an ordinary one. The outcomes Goal, TargetGoal and any
// other text give 2.
int32_t CountScoredGoals(std::span<const metagame::FreeKickBallResultData> balls) {
  return static_cast<int32_t>(std::ranges::count_if(balls, [](const metagame::FreeKickBallResultData& ball) {
    return ball.Outcome == "Goal" || ball.Outcome == "TargetGoal";
  }));
}

// The goal is centred on the singles court. A goal size of 6 around a middle of 0 reaches from -3
// to 3.
FreeKickGoal FreeKickGoal::Of(const match::RudaraCourtProperties& court) {
  const float half = court.FootballGoalSize() / 2, middle = court.SinglesCourtRect().Center().x;
  return {middle - half, middle + half, court.SinglesCourtRect().YMax(), court.FootballGoalHeight()};
}

// The outer columns are moved inwards by half the width, so the object touches the post without
// crossing it. In a goal from -3 to 3, a half width of 0.5 gives -2.5, 0 and 2.5.
float FreeKickGoal::ColumnX(FreeKickGoalColumn column, float halfWidth) const {
  if (column == FreeKickGoalColumn::Center) return (XMin + XMax) / 2;
  return column == FreeKickGoalColumn::Left ? XMin + halfWidth : XMax - halfWidth;
}

// Heights count from the ground at 0. With TopY 2.4 and a half height of 0.5, the rows lie at 0.5,
// 1.2 and 1.9.
float FreeKickGoal::RowY(FreeKickGoalRow row, float halfHeight) const {
  if (row == FreeKickGoalRow::Center) return TopY / 2;
  return row == FreeKickGoalRow::Bottom ? halfHeight : TopY - halfHeight;
}

}  // namespace modes
