#pragma once

#include "engine/core/behaviour.h"
#include "modes/free_kick/free_kick_stages.h"

namespace physics {
class Collider;
}

// The moving parts of a free kick match: obstacles, goalies, targets and the ball's spin.
namespace modes {

// Moves an object along a path that depends only on the time. Updates the object in each physics step,
// because balls hit it, and in each frame, so that it moves smoothly.
class FreeKickMover : public core::Behaviour {
 public:
  virtual void MoveTo(double time) = 0;

 protected:
  void OnEnable() override;  // restarts the movement
  void FixedUpdate() override;
  void Update() override;
  float SecondsAt(double time) const { return static_cast<float>(time - _startTime); }

 private:
  double _startTime = 0;
};

// Moves walls and pendulums.
class FreeKickObstacleMovement final : public FreeKickMover {
 public:
  core::Ref<core::Transform> Arm;  // the part of a pendulum that swings

  void Configure(const FreeKickObstaclePlacement& obstacle);
  void MoveTo(double time) override;

 protected:
  void OnEnable() override;

 private:
  FreeKickObstacleMovementType _movementType = FreeKickObstacleMovementType::None;
  float _duration = 5, _pendulumSwingAngle = 70, _verticalDistance = 1.3f;  // seconds, degrees, metres
  bool _invertStart = false;
  core::Vector3 _startPosition;
};

// A goalie who stands in the goal or patrols it.
class FreeKickGoalieSquare final : public FreeKickMover {
 public:
  static constexpr float Size = 1.1f;

  void Setup(const FreeKickGoal& goal, const FreeKickObstaclePlacement& goalie);
  void MoveTo(double time) override;

 private:
  void SetupSquare(const FreeKickGoal& goal, FreeKickGoaliePattern pattern);
  void SetupLine(const FreeKickGoal& goal, FreeKickGoalRow row, FreeKickGoalieDirection direction);

  std::vector<core::Vector3> _corners;  // of the goalie's round; a single one: the goalie stands still
  float _loopSeconds = 0;
};

// A target that stands in the goal, or slides to and fro below the crossbar.
class FreeKickMovingTarget final : public FreeKickMover {
 public:
  static constexpr float Size = 1;
  core::Ref<physics::Collider> TargetCollider;

  void Setup(const FreeKickGoal& goal, const FreeKickStagePlacement& stage);
  void MoveTo(double time) override;

 private:
  core::Vector3 _start;
  float _range = 0, _speed = 0;
};

// Spins the ball as if it rolled the distance that it moves.
class FreeKickBallSpin final : public core::Behaviour {
 public:
  static constexpr float Radius = 0.11f;
  core::Ref<core::Transform> SpinTarget;

 protected:
  void OnEnable() override { _lastPos.reset(); }
  void LateUpdate() override;

 private:
  std::optional<core::Vector3> _lastPos;
};

}  // namespace modes
