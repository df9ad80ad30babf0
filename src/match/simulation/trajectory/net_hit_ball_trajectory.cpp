/*
 * Joins the bounces of the flights before and after the net under one numbering.
 */
#include "match/simulation/trajectory/net_hit_ball_trajectory.h"

namespace match {

float NetHitBallTrajectory::TimeTillNthBounce(int bounce) const {
  const float time = _initial.TimeTillNthBounce(bounce);
  if (!(time > _crossNetTime)) return time;
  // With one bounce before the net, bounce 2 is the second flight's bounce 1, timed from the net.
  return _crossNetTime + _afterHit.TimeTillNthBounce(bounce - _initial.BouncesTillTime(_crossNetTime));
}

float NetHitBallTrajectory::TimeTillBallOutOfGame() const {
  const core::Vector3 launch = _initial.SegmentAfterBounce(0)->InitialVelocity();
  return TimeTillNthBounce(launch.x * launch.x + launch.z * launch.z == 0 ? 1 : 2);
}

}  // namespace match
