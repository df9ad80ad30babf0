/*
 * Moves obstacles, goalies and targets along paths computed from the seconds since they were
 * enabled, and turns the ball according to the distance it has covered. FreeKickMover keeps the
 * start time and calls the derived class's MoveTo from both update methods. As positions are
 * computed afresh instead of added up, the extra calls do not speed anything up. Configure or
 * Setup must supply the path before the movement means anything.
 */
#include "modes/free_kick/free_kick_props.h"

#include "engine/core/numbers.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace modes {

using core::Quaternion;
using core::Vector3;

// Returns a value that goes from 0 up to `length` and back, again and again.
static float Triangle(float x, float length) {
  // Also avoids a division by zero below.
  if (length <= 0) return 0;
  // Takes x modulo one full trip there and back. With length 2 and x 5, round is 5 - 4 = 1 and the
  // result 2 - |1 - 2| = 1. The clamp below absorbs rounding errors.
  const float round = x - 2 * length * std::floor(x / (2 * length));
  return length - std::abs(std::clamp(round, 0.f, 2 * length) - length);
}

void FreeKickMover::OnEnable() { _startTime = core::Time::Now(); }
void FreeKickMover::FixedUpdate() { MoveTo(core::Time::Now()); }
void FreeKickMover::Update() { MoveTo(core::Time::Now()); }

void FreeKickObstacleMovement::Configure(const FreeKickObstaclePlacement& obstacle) {
  _movementType = obstacle.MovementType;
  _duration = obstacle.MovementDuration;
  _pendulumSwingAngle = obstacle.SwingAngle;
  _verticalDistance = obstacle.VerticalDistance;
  _invertStart = obstacle.InvertStart;
}

void FreeKickObstacleMovement::OnEnable() {
  FreeKickMover::OnEnable();
  // Each time it is enabled, the obstacle takes its present place as the base of its vertical
  // path.
  _startPosition = GetTransform().Position();
}

void FreeKickObstacleMovement::MoveTo(double time) {
  // Without a positive duration the obstacle stands still, and nothing is divided by zero.
  if (_duration <= 0) return;
  const float rounds = SecondsAt(time) / _duration;
  if (_movementType == FreeKickObstacleMovementType::Vertical) {
    // One round goes up and down again. With a distance of 1.3 and a duration of 5, the wall is at
    // its top after 2.5 seconds and back after 5.
    const float way = _verticalDistance;
    GetTransform().SetPosition(_startPosition + Vector3::Up * Triangle(2 * way * rounds, way));
  } else if (_movementType == FreeKickObstacleMovementType::Pendulum && Arm) {
    // The added `most` starts the swing in the middle. With 70 degrees, the angle is 0 at the
    // start, 70 after a quarter round, 0 after half and -70 after three quarters. _invertStart
    // mirrors this.
    const float most = _pendulumSwingAngle, angle = Triangle(most + 4 * most * rounds, 2 * most) - most;
    Arm->SetLocalRotation(Quaternion::Euler({_invertStart ? -angle : angle, 0, 0}));
  }
}

void FreeKickGoalieSquare::Setup(const FreeKickGoal& goal, const FreeKickObstaclePlacement& goalie) {
  using enum FreeKickGoaliePattern;
  constexpr float half = Size / 2;
  _loopSeconds = goalie.MovementDuration;
  // A single corner makes MoveTo return early, so this goalie stays in its cell.
  if (goalie.MovementType != FreeKickObstacleMovementType::Squared)
    _corners = {{goal.ColumnX(goalie.GoalColumn, half), goal.RowY(goalie.GoalRow, half), goal.Z}};
  else if (goalie.GoaliePattern == LineTop || goalie.GoaliePattern == LineBottom)
    SetupLine(goal, goalie.GoaliePattern == LineTop ? FreeKickGoalRow::Top : FreeKickGoalRow::Bottom,
              goalie.GoalieDirection);
  else
    SetupSquare(goal, goalie.GoaliePattern);
  // Puts the goalie in place at once; for one that stands still, this is the only placement.
  GetTransform().SetPosition(_corners.front());
}

void FreeKickGoalieSquare::SetupSquare(const FreeKickGoal& goal, FreeKickGoaliePattern pattern) {
  constexpr float half = Size / 2;
  // Half the goalie's size is kept free on every side, so the whole body stays within the goal
  // frame.
  const float middle = (goal.XMin + goal.XMax) / 2, bottom = half, top = goal.TopY - half;
  float from = goal.XMin + half, to = goal.XMax - half;
  // The left half starts beside the middle and runs towards the left post first. In a goal from -3
  // to 3, `from` is -0.55 and `to` is -2.45, the mirror image of the right half.
  if (pattern == FreeKickGoaliePattern::SquaredLeftHalf) to = std::exchange(from, middle - half);
  if (pattern == FreeKickGoaliePattern::SquaredRightHalf) from = middle + half;
  _corners = {{from, bottom, goal.Z}, {to, bottom, goal.Z}, {to, top, goal.Z}, {from, top, goal.Z}};
}

void FreeKickGoalieSquare::SetupLine(const FreeKickGoal& goal, FreeKickGoalRow row,
                                     FreeKickGoalieDirection direction) {
  constexpr float half = Size / 2;
  const float y = goal.RowY(row, half);
  // Two corners make a round of one way there and one way back, both counted in MoveTo's
  // perimeter.
  _corners = {{goal.XMin + half, y, goal.Z}, {goal.XMax - half, y, goal.Z}};
  if (direction == FreeKickGoalieDirection::Left) std::swap(_corners.front(), _corners.back());
}

void FreeKickGoalieSquare::MoveTo(double time) {
  if (_corners.size() < 2 || _loopSeconds <= 0) return;
  const auto next = [&](size_t i) { return _corners[(i + 1) % _corners.size()]; };
  float perimeter = 0;
  for (size_t i = 0; i < _corners.size(); ++i) perimeter += Distance(_corners[i], next(i));
  const float rounds = SecondsAt(time) / _loopSeconds;
  // Distance covered in the present round, at constant speed. With a perimeter of 10 and a loop of
  // 5 seconds, 6 seconds give 1.2 rounds, which leaves 0.2 * 10 = 2.
  float left = perimeter * (rounds - std::floor(rounds));
  size_t edge = 0;
  // Walks along the edges until the rest falls within one. The last edge is taken without a test,
  // so rounding cannot lead past the end.
  for (; edge + 1 < _corners.size() && left > Distance(_corners[edge], next(edge)); ++edge)
    left -= Distance(_corners[edge], next(edge));
  const float length = Distance(_corners[edge], next(edge));
  GetTransform().SetPosition(Lerp(_corners[edge], next(edge), length > 0 ? core::Clamp01(left / length) : 0));
}

void FreeKickMovingTarget::Setup(const FreeKickGoal& goal, const FreeKickStagePlacement& stage) {
  constexpr float half = Size / 2, behindLine = 0.1f;
  // A moving target starts in the top left cell, whatever cell the stage names.
  const FreeKickGoalRow row = stage.MovingTarget ? FreeKickGoalRow::Top : stage.TargetRow;
  const FreeKickGoalColumn column = stage.MovingTarget ? FreeKickGoalColumn::Left : stage.TargetColumn;
  _start = {goal.ColumnX(column, half), goal.RowY(row, half), goal.Z + behindLine};
  _range = stage.MovingTarget ? goal.XMax - half - _start.x : 0;
  // The movement time covers the way there and back. A range of 4 and a time of 2 give a speed of
  // 4, so the target reaches the right end after 1 second.
  _speed = stage.TargetMovementTime > 0 ? 2 * _range / stage.TargetMovementTime : 0;
  GetTransform().SetPosition(_start);
}

void FreeKickMovingTarget::MoveTo(double time) {
  if (_range > 0)
    GetTransform().SetPosition(_start + Vector3::Right * Triangle(SecondsAt(time) * _speed, _range));
}

void FreeKickBallSpin::LateUpdate() {
  constexpr float fastest = 720;  // degrees a second
  const Vector3 now = GetTransform().Position();
  // The first frame after enabling only records the position, so a ball that was placed anew does
  // not spin from the jump.
  const std::optional<Vector3> before = std::exchange(_lastPos, now);
  if (!before || now == *before) return;
  const Vector3 axis = Cross(Vector3::Up, now - *before).Normalized();
  // A ball moving straight up or down has no rolling axis and keeps its rotation.
  if (axis == Vector3::Zero) return;
  // Distance divided by radius is the angle in radians, here turned into degrees: 0.11 metres make
  // about 57. The limit allows 12 degrees in a frame of 1/60 second.
  const float angle =
      std::min(Distance(now, *before) / Radius / core::kDegreesToRadians, fastest * core::Time::Delta());
  SpinTarget->SetRotation(Quaternion::AngleAxis(angle, axis) * SpinTarget->Rotation());
}

}  // namespace modes
