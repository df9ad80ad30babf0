/*
 * Solves the landing once, at construction, and then computes each position or velocity directly
 * from the launch values. Both queries clamp their time to the solved landing time, so no flight
 * is extrapolated past its ends.
 */
#include "match/simulation/trajectory/segment_trajectory.h"

namespace match {

using core::Vector3;

SegmentTrajectory::SegmentTrajectory(Vector3 initialPosition, Vector3 initialVelocity, float maxTimeToLand,
                                     const WorldConstants& constants, const ITrajectoryMath& math)
    : _initialPosition(initialPosition),
      _initialVelocity(initialVelocity),
      _shot(
          math.GivenInitialVelocitySetupShotData(constants, initialPosition, initialVelocity, maxTimeToLand)),
      _constants(&constants),
      _math(&math) {}

PlaneBasis SegmentTrajectory::GetPlaneBasis() const {
  return _math->SetBitangentOrthonormalAxis(_constants->TerminalVelocity, _initialVelocity);
}

Vector3 SegmentTrajectory::PositionAtTime(float time) const {
  // The final true flattens heights below 1 mm to 0, so rounding can't leave the landing point
  // just under the ground.
  return _math->WorldSpacePositionAtTime(*_constants, _initialPosition, _initialVelocity, ClampTime(time),
                                         true);
}

Vector3 SegmentTrajectory::VelocityAtTime(float time) const {
  return _math->WorldSpaceVelocityAtTime(*_constants, _initialVelocity, ClampTime(time));
}

}  // namespace match
