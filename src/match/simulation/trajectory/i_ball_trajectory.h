#pragma once

#include "engine/core/vector.h"

namespace match {

struct BallMotion {
  core::Vector3 position, velocity;
};

// A whole flight with its bounces. Times are seconds since the launch; bounces count from 1, bounce 0 is the
// launch.
class IBallTrajectory {
 public:
  virtual ~IBallTrajectory() = default;

  virtual core::Vector3 TerminalVelocity() const = 0;
  virtual BallMotion PositionAndVelocityAtTime(float time) const = 0;
  virtual core::Vector3 PositionAtTime(float time) const = 0;
  virtual core::Vector3 VelocityAtTime(float time) const = 0;
  virtual float TimeTillNthBounce(int bounce) const = 0;
  // Returns the number of bounces before a time, without the touch that leaves the ball at rest. Returns −1
  // for times before the launch.
  virtual int BouncesTillTime(float time) const = 0;
  virtual float TimeTillBallOutOfGame() const = 0;  // until the bounce that ends play

  // The ball's motion as it leaves the ground again.
  virtual BallMotion PositionAndVelocityAtBounce(int bounce) const {
    return PositionAndVelocityAtTime(TimeTillNthBounce(bounce));
  }
  core::Vector3 BouncePosition(int bounce) const { return PositionAndVelocityAtBounce(bounce).position; }
  core::Vector3 BounceVelocity(int bounce) const { return PositionAndVelocityAtBounce(bounce).velocity; }
};

}  // namespace match
