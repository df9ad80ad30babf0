#pragma once

#include "match/simulation/trajectory/ball_trajectory.h"

namespace match {

// When a flight reaches the net's plane, perhaps after bounces on its own side, and whether it passes over
// the net.
class CrossNetFinder {
 public:
  CrossNetFinder(float netHeight, float ballRadius, const BallTrajectory& flight);
  CrossNetFinder(float netHeight, float ballRadius, core::Vector3 initialPosition,
                 core::Vector3 initialVelocity, core::Vector3 restitution,
                 std::shared_ptr<const WorldConstants> constants, std::shared_ptr<const ITrajectoryMath> math)
      : CrossNetFinder(netHeight, ballRadius,
                       BallTrajectory(initialPosition, initialVelocity, restitution, std::move(constants),
                                      std::move(math))) {}

  float CrossNetTime() const { return _time; }  // infinite when the ball never gets there
  bool ClearsNet() const { return _clears; }    // the whole ball passes above the net

 private:
  float _time = std::numeric_limits<float>::infinity();
  bool _clears = false;
};

}  // namespace match
