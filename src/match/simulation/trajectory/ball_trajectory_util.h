#pragma once

#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

// The toss of a serve, and where points of the court lie along a flight. The latter functions take points on
// the ground, as (x, z). They are approximations, and assume a flight that crosses the net.
namespace match::BallTrajectoryUtil {

using core::Vector2;
using core::Vector3;

// Returns the upward velocity with which the ball has risen by deltaHeight when it is struck.
Vector3 GetThrowInitialVelocity(float deltaHeight, float strokeContactTime, const WorldConstants& constants);
Vector3 BallPositionOnPlayerHands(Vector3 characterPosition, float characterHeight);
Vector3 GetThrowStrokeContactPoint(Vector3 characterPosition, float characterHeight, bool isUnderarmServe);
inline Vector3 GetBounceVelocity(Vector3 velocityJustBeforeLanding, Vector3 restitution) {
  return BallTrajectory::GetBounceVelocity(velocityJustBeforeLanding, restitution);
}

// Returns how far a point lies from an origin, measured along the flight's direction.
float XZWorldPositionToXPrincipalSpace(const ITrajectoryMath& math, const PlaneBasis& plane,
                                       Vector3 planeOrigin, Vector2 point);
// Returns 1 if the first point lies further along the flight, −1 if it is nearer, and 0 if both are level.
int ComparePointsIntoPrincipalSpace(const ITrajectoryMath& math, Vector2 first, Vector2 second,
                                    const NewRudaraBallTrajectory& trajectory);
// Return true if the point lies farther along the flight than that bounce.
bool XZPositionAfter1stBounce(const ITrajectoryMath& math, const NewRudaraBallTrajectory& trajectory,
                              Vector2 point);
bool XZPositionAfter2ndBounce(const ITrajectoryMath& math, const NewRudaraBallTrajectory& trajectory,
                              Vector2 point);
// The ball's velocity and position as it passes over a point.
Vector3 BallVelocityAtXZPosition(const WorldConstants& constants, const ITrajectoryMath& math,
                                 const NewRudaraBallTrajectory& trajectory, Vector2 point,
                                 bool after1stBounce);
Vector3 GetBallPositionForXZPosition(const WorldConstants& constants, const ITrajectoryMath& math,
                                     const NewRudaraBallTrajectory& trajectory, Vector2 point,
                                     bool after1stBounce);

}  // namespace match::BallTrajectoryUtil
