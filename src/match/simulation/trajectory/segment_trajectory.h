#pragma once

#include "match/simulation/trajectory/trajectory_math.h"

namespace match {

// One stretch of a flight, from a launch or bounce to the ground. `constants` and `math` must outlive it.
class SegmentTrajectory {
 public:
  SegmentTrajectory() = default;  // to be assigned before use
  SegmentTrajectory(core::Vector3 initialPosition, core::Vector3 initialVelocity, float maxTimeToLand,
                    const WorldConstants& constants, const ITrajectoryMath& math);

  core::Vector3 InitialPosition() const { return _initialPosition; }
  core::Vector3 InitialVelocity() const { return _initialVelocity; }
  core::Vector3 TargetPosition() const { return _shot.targetPosition; }
  float TimeToLand() const { return _shot.timeToLand; }
  core::Vector3 VelocityJustBeforeLanding() const { return VelocityAtTime(TimeToLand()); }
  PlaneBasis GetPlaneBasis() const;

  // Times before the launch count as the launch, times after the landing as the landing.
  core::Vector3 PositionAtTime(float time) const;
  core::Vector3 VelocityAtTime(float time) const;

 private:
  float ClampTime(float time) const { return core::Clamp(time, 0, _shot.timeToLand); }

  core::Vector3 _initialPosition, _initialVelocity;
  ShotData _shot;
  const WorldConstants* _constants = nullptr;
  const ITrajectoryMath* _math = nullptr;
};

}  // namespace match
