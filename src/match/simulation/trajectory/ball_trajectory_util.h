#pragma once

#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

// The toss of a serve, and points of the court seen from a flight. The latter take (x, z) of the ground and
// are approximations; they assume a flight that crosses the net.
namespace match::BallTrajectoryUtil {

using core::Vector2;
using core::Vector3;

// Upward, so that the ball rises by deltaHeight until the stroke.
Vector3 GetThrowInitialVelocity(float deltaHeight, float strokeContactTime, const WorldConstants& constants);
Vector3 BallPositionOnPlayerHands(Vector3 characterPosition, float characterHeight);
Vector3 GetThrowStrokeContactPoint(Vector3 characterPosition, float characterHeight, bool isUnderarmServe);
inline Vector3 GetBounceVelocity(Vector3 velocityJustBeforeLanding, Vector3 restitution) {
  return BallTrajectory::GetBounceVelocity(velocityJustBeforeLanding, restitution);
}

// How far along the flight's way a point lies from an origin.
float XZWorldPositionToXPrincipalSpace(const ITrajectoryMath& math, const PlaneBasis& plane,
                                       Vector3 planeOrigin, Vector2 point);
// 1, −1 or 0 when the first point lies further along the flight, nearer, or level.
int ComparePointsIntoPrincipalSpace(const ITrajectoryMath& math, Vector2 first, Vector2 second,
                                    const NewRudaraBallTrajectory& trajectory);
bool XZPositionAfter1stBounce(const ITrajectoryMath& math, const NewRudaraBallTrajectory& trajectory,
                              Vector2 point);
bool XZPositionAfter2ndBounce(const ITrajectoryMath& math, const NewRudaraBallTrajectory& trajectory,
                              Vector2 point);
// The ball as it passes over a point.
Vector3 BallVelocityAtXZPosition(const WorldConstants& constants, const ITrajectoryMath& math,
                                 const NewRudaraBallTrajectory& trajectory, Vector2 point,
                                 bool after1stBounce);
Vector3 GetBallPositionForXZPosition(const WorldConstants& constants, const ITrajectoryMath& math,
                                     const NewRudaraBallTrajectory& trajectory, Vector2 point,
                                     bool after1stBounce);

}  // namespace match::BallTrajectoryUtil
