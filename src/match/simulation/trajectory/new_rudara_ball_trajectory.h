#pragma once

#include "engine/core/rect.h"
#include "match/simulation/trajectory/i_ball_trajectory.h"
#include "match/simulation/trajectory/realistic_let_math.h"

namespace match {

// The flight of a launched ball, including its contact with the net. Tells everything in a match where the
// ball is at a time, when and where it bounces, and on which side of the net it ends. Not thread-safe.
class NewRudaraBallTrajectory final : public IBallTrajectory {
 public:
  NewRudaraBallTrajectory(float netHeight, core::Vector3 initialPosition, core::Vector3 initialVelocity,
                          core::Vector3 restitution, BallParameters ball, LetCollisionParameters collision,
                          std::shared_ptr<const WorldConstants> constants,
                          std::shared_ptr<const ITrajectoryMath> math, core::Rect netMeshBounds);

  core::Vector3 TerminalVelocity() const override { return _trajectory->TerminalVelocity(); }
  BallMotion PositionAndVelocityAtTime(float time) const override {
    return _trajectory->PositionAndVelocityAtTime(time);
  }
  core::Vector3 PositionAtTime(float time) const override { return _trajectory->PositionAtTime(time); }
  core::Vector3 VelocityAtTime(float time) const override { return _trajectory->VelocityAtTime(time); }
  float TimeTillNthBounce(int bounce) const override { return _trajectory->TimeTillNthBounce(bounce); }
  int BouncesTillTime(float time) const override { return _trajectory->BouncesTillTime(time); }
  float TimeTillBallOutOfGame() const override { return _trajectory->TimeTillBallOutOfGame(); }

  bool ClearsNet() const { return _clearsNet; }         // the ball passes above the net without contact
  float CrossNetTime() const { return _crossNetTime; }  // when the ball reaches the net's plane, or infinite
  bool CrossedNetAtTime(float time) const { return _crossNetTime < time; }
  bool IsLet() const { return _isLet; }
  bool CrossNet() const;  // ends on the far side
  bool IsNet() const;     // is stopped by the net
  const std::optional<BallNetCollision>& GetCollision() const { return _collision; }

  PlaneBasis Plane(float time) const;

  // Returns when the ball reaches the z of `position`, found by bisection between two times.
  float TimeAtPosition(core::Vector3 position, float from, float to, float maxDifference,
                       int maxIterations) const;
  // Returns when the ball reaches `z`, searching up to `maxTimeToLand`. Caches the last result.
  float FreezeTimeForReceivePosition(float z, float maxTimeToLand) const;

 private:
  std::shared_ptr<const ITrajectoryMath> _math;
  std::unique_ptr<const IBallTrajectory> _trajectory;
  float _crossNetTime;
  bool _clearsNet, _isLet = false, _collidesNetMesh;
  std::optional<BallNetCollision> _collision;
  mutable std::optional<bool> _crossNet;
  mutable float _freezeDepth = 0, _freezeTime = 0;
};

}  // namespace match
