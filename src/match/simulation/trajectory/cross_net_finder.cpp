/*
 * Follows a flight from bounce to bounce until a segment changes sides of the net's plane, z = 0,
 * then asks the trajectory math for the time and height there. Each early return leaves the time
 * infinite and ClearsNet false.
 */
#include "match/simulation/trajectory/cross_net_finder.h"

namespace match {

CrossNetFinder::CrossNetFinder(float netHeight, float ballRadius, const BallTrajectory& flight) {
  const SegmentTrajectory* segment = flight.SegmentAfterBounce(0);
  const core::Vector3 position = segment->InitialPosition(), velocity = segment->InitialVelocity();
  const bool tooSlow = velocity.x * velocity.x + velocity.z * velocity.z < 0.1f;
  // Equal signs of z and its velocity mean that the ball flies away from the net.
  if (tooSlow || velocity.z * position.z > 0) return;

  int bounce = 0;
  const auto sides = [&] { return segment->InitialPosition().z * segment->TargetPosition().z; };
  while (segment && sides() > 0) segment = flight.SegmentAfterBounce(++bounce);
  if (!segment || !(sides() < 0)) return;

  const core::Vector3 start = segment->InitialPosition(), launch = segment->InitialVelocity();
  const float netTime = flight.Math().NetCrossTime(flight.Constants(), start, launch);
  // The net time counts from the segment's start, so the bounce time is added.
  _time = flight.TimeTillNthBounce(bounce) + netTime;
  _clears = flight.Math().ShotClearsNetWorldSpace(flight.Constants(), start, netTime, netHeight + ballRadius,
                                                  launch);
}

}  // namespace match
