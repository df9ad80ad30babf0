#pragma once

#include "engine/core/behaviour.h"
#include "modes/free_kick/free_kick_stages.h"

namespace physics {
class Collider;
}

// What moves between the player and the goal, and in it.
namespace modes {

// Where it is hangs on the time alone: balls meet it there in each step, and players see it there in each frame.
class FreeKickMover : public core::Behaviour {
 public:
  virtual void MoveTo(double time) = 0;

 protected:
  void OnEnable() override;  // from now on
  void FixedUpdate() override;
  void Update() override;
  float SecondsAt(double time) const { return static_cast<float>(time - _startTime); }

 private:
  double _startTime = 0;
};

// Of walls and pendulums.
class FreeKickObstacleMovement final : public FreeKickMover {
 public:
  core::Ref<core::Transform> Arm;  // that a pendulum swings by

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

// Stands in the goal or patrols it.
class FreeKickGoalieSquare final : public FreeKickMover {
 public:
  static constexpr float Size = 1.1f;

  void Setup(const FreeKickGoal& goal, const FreeKickObstaclePlacement& goalie);
  void MoveTo(double time) override;

 private:
  void SetupSquare(const FreeKickGoal& goal, FreeKickGoaliePattern pattern);
  void SetupLine(const FreeKickGoal& goal, FreeKickGoalRow row, FreeKickGoalieDirection direction);

  std::vector<core::Vector3> _corners;  // of its way round; a single one: it stands there
  float _loopSeconds = 0;
};

// Stands in the goal, or slides to and fro below the crossbar.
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

// Rolls as far as it goes.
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
