/*
 * Computes a ball's flight in closed form, as position = start + (velocity + terminal · k) · time
 * / (k + 1) with k = K · time. The other functions evaluate this formula, differentiate it, or
 * solve it for the launch velocity, the landing time or the time at the net, so a change to it has
 * to be carried through to them. Nothing is stored between calls.
 */
#include "match/simulation/trajectory/linear_drag_trajectory_math.h"

namespace match {

using core::Vector3;

Vector3 LinearDragTrajectoryMath::WorldSpacePositionAtTime(const WorldConstants& constants, Vector3 start,
                                                           Vector3 velocity, float time,
                                                           bool clampOnGround) const {
  const float k = constants.K() * time;
  Vector3 position = start + (velocity + constants.TerminalVelocity * k) * time / (k + 1);
  if (clampOnGround && position.y < 0.001f) position.y = 0;
  return position;
}

Vector3 LinearDragTrajectoryMath::WorldSpaceVelocityAtTime(const WorldConstants& constants, Vector3 velocity,
                                                           float time) const {
  const float k = constants.K() * time, d = k + 1;
  // The derivative of the position: the terminal velocity's share is k · (k + 2) / d², which nears
  // 1 as time grows.
  return (velocity + constants.TerminalVelocity * (k * (d + 1))) / d / d;
}

Vector3 LinearDragTrajectoryMath::GetWorldSpaceInitialVelocity(const WorldConstants& constants, Vector3 start,
                                                               Vector3 target, float timeToLand) const {
  const Vector3 way = target - start;
  return way / timeToLand + (way - constants.TerminalVelocity * timeToLand) * constants.K();
}

float LinearDragTrajectoryMath::NetCrossTime(const WorldConstants& constants, Vector3 start,
                                             Vector3 velocity) const {
  const float x = GetXAxisIntersectionX(velocity, start) - start.x;
  const float way = std::sqrt(start.z * start.z + x * x);
  const PlaneBasis plane = SetBitangentOrthonormalAxis(constants.TerminalVelocity, velocity);
  // Solves way = s · t / (1 + K · t) for t, where s is the speed along the plane's x axis. With s
  // = 10, K = 0.1 and way = 20 this gives 20 / (10 − 2) = 2.5. The distance nears s / K but never
  // reaches it, so a net farther away gives a negative time.
  return way / (Dot(velocity, plane.xAxis) - constants.K() * way);
}

bool LinearDragTrajectoryMath::ShotClearsNetWorldSpace(const WorldConstants& constants, Vector3 start,
                                                       float netTime, float netHeight,
                                                       Vector3 velocity) const {
  return netHeight < WorldSpacePositionAtTime(constants, start, velocity, netTime, false).y;
}

float LinearDragTrajectoryMath::GetTimeToReachTheGround(const WorldConstants& constants, float height,
                                                        float verticalVelocity) const {
  const float a = constants.K() * constants.TerminalVelocity.y, b = constants.K() * height + verticalVelocity;
  // With a terminal velocity that points down, a is negative, so subtracting the root gives the
  // later, positive solution of a · t² + b · t + height = 0.
  return (-b - std::sqrt(b * b + a * -4 * height)) / (a * 2);
}

ShotData LinearDragTrajectoryMath::GivenInitialVelocitySetupShotData(const WorldConstants& constants,
                                                                     Vector3 start, Vector3 velocity,
                                                                     float) const {
  const float timeToLand = GetTimeToReachTheGround(constants, start.y, velocity.y);
  return {timeToLand, WorldSpacePositionAtTime(constants, start, velocity, timeToLand, true)};
}

}  // namespace match
