#pragma once

#include "match/simulation/trajectory/drag_trajectory_math.h"

namespace match {

// Drag grows with the square of the horizontal speed. Matches use this model. Balls that go straight up or
// down, such as tossed serves, follow the linear model.
class QuadraticDragTrajectoryMath final : public DragTrajectoryMath {
 public:
  Vector3 WorldSpacePositionAtTime(const WorldConstants& constants, Vector3 initialPosition,
                                   Vector3 initialVelocity, float time, bool clampOnGround) const override;
  Vector3 WorldSpaceVelocityAtTime(const WorldConstants& constants, Vector3 initialVelocity,
                                   float time) const override;
  // The flight ends on the ground: the target's height doesn't count.
  Vector3 GetWorldSpaceInitialVelocity(const WorldConstants& constants, Vector3 initialPosition,
                                       Vector3 targetPosition, float timeToLand) const override;
  float NetCrossTime(const WorldConstants& constants, Vector3 initialPosition,
                     Vector3 initialVelocity) const override;
  bool ShotClearsNetWorldSpace(const WorldConstants& constants, Vector3 initialPosition, float netTime,
                               float netHeight, Vector3 initialVelocity) const override;
  ShotData GivenInitialVelocitySetupShotData(const WorldConstants& constants, Vector3 initialPosition,
                                             Vector3 initialVelocity, float maxTimeToLand) const override;
  float GetTimeToReachTheGround(const WorldConstants& constants, Vector3 initialPosition,
                                Vector3 initialVelocity, float maxTimeToLand) const;
};

}  // namespace match
