#pragma once

#include "match/simulation/trajectory/ball_parameters.h"
#include "match/simulation/trajectory/ball_trajectory.h"
#include "match/simulation/trajectory/net_collider.h"

namespace match {

// A ball that doesn't pass cleanly over the net: where it touches the net, and how it leaves it. It is a let
// when the ball brushes the tape from above.
class RealisticLetMath {
 public:
  using BallParameters = match::BallParameters;
  using LetCollisionParameters = match::LetCollisionParameters;

  // `flight` is the ball's path as if there were no net.
  RealisticLetMath(float netHeight, BallParameters ball, LetCollisionParameters collision,
                   const BallTrajectory& flight, float crossNetTime);

  bool WillLet() const { return _willLet; }
  const NetHit& GetCollision() const { return _hit; }
  core::Vector3 GetIncomingVelocity() const { return _incoming; }
  core::Vector3 GetTangentVector() const { return Tangent(_incoming, _hit.normal); }
  // The velocity after the contact. It is computed alike for lets and for balls that the net stops.
  core::Vector3 GetLetLaunchVelocity() const;
  core::Vector3 GetReflectedBallLaunchVelocity() const { return GetLetLaunchVelocity(); }
  core::Vector3 GetReactiveVelocityComponent() const;
  core::Vector3 GetReactiveFrictionVelocityComponent() const;

  core::Vector3 ReactiveImpulse(core::Vector3 incomingVelocity, core::Vector3 normal) const;
  core::Vector3 ReactiveVelocity(core::Vector3 impulse) const { return impulse / _ball.mass; }
  core::Vector3 ReactiveFrictionImpulse(core::Vector3 tangent, core::Vector3 reactiveImpulse) const;
  core::Vector3 ReactiveFrictionVelocity(core::Vector3 impulse) const { return impulse / _ball.mass; }
  static core::Vector3 Tangent(core::Vector3 incomingVelocity, core::Vector3 normal);

 private:
  BallParameters _ball;
  LetCollisionParameters _collision;
  core::Vector3 _incoming;
  NetHit _hit;
  bool _willLet;
};

// The contact of a flight with the net.
struct BallNetCollision {
  NetHit Hit;
};

}  // namespace match
