/*
 * Supplies the geometry and closed formulas that work in a flight's own plane, with x along the
 * ground track and y against the terminal velocity. World vectors are projected onto that plane,
 * handled there in two dimensions, and turned back by PrincipalToWorldPosition. The search for the
 * shortest landing time works in world space instead.
 */
#include "match/simulation/trajectory/drag_trajectory_math.h"

namespace match {

float DragTrajectoryMath::GetXAxisIntersectionX(Vector3 direction, Vector3 ball) const {
  const float z = ball.z + direction.z, x = ball.x + direction.x;
  // Tested after the addition, so a z too small to change the ball's z also counts as parallel to
  // the x axis.
  if (z - ball.z == 0) {
    const float infinity = std::numeric_limits<float>::infinity();
    return direction.z > 0 ? infinity : -infinity;
  }
  // A ball at x 2, z 10 with direction x 1, z −5 gives (10 − 30) / −5 = 4.
  return (ball.x * z - ball.z * x) / (z - ball.z);
}

float DragTrajectoryMath::CalculateMinTimeToLandToReachTarget(const WorldConstants& constants,
                                                              Vector3 initialPosition, Vector3 targetPosition,
                                                              float netHeight, float /*ballRadius*/,
                                                              float maxTimeToLand) const {
  const float height = netHeight + 0.005f;
  return BisectTime(maxTimeToLand, [&](float timeToLand) {
    const Vector3 velocity =
        GetWorldSpaceInitialVelocity(constants, initialPosition, targetPosition, timeToLand);
    const float netTime = NetCrossTime(constants, initialPosition, velocity);
    // A shorter time means a flatter shot, so passing too low at the net marks the time as too
    // short. If even the longest time fails, the result ends up close to maxTimeToLand.
    return WorldSpacePositionAtTime(constants, initialPosition, velocity, netTime, true).y < height;
  });
}

PlaneBasis DragTrajectoryMath::SetBitangentOrthonormalAxis(Vector3 terminalVelocity, Vector3 velocity) const {
  const Vector3 up = -terminalVelocity / terminalVelocity.Magnitude();
  // Removes the part along the up axis. With terminal velocity (0, −20, 0), a velocity of (3, 5,
  // 4) gives the x axis (0.6, 0, 0.8). A velocity parallel to the terminal velocity would leave
  // nothing to normalize.
  const Vector3 along = velocity - up * Dot(velocity, up);
  return {along / along.Magnitude(), up};
}

PlaneBasis DragTrajectoryMath::SetBitangentOrthonormalAxis(Vector3 terminalVelocity, Vector3 initialPosition,
                                                           Vector3 targetPosition) const {
  return SetBitangentOrthonormalAxis(terminalVelocity, targetPosition - initialPosition);
}

float DragTrajectoryMath::TimeToReachXInPrincipalSpace(const WorldConstants& constants, float velocityX,
                                                       float x) const {
  // Inverts x = v·t / (1 + k·t): with v = 10 and k = 0.05, x = 40 takes 40 / (10 − 2) = 5 seconds.
  // Distances from v / k on, here 200, are never reached.
  return x / (velocityX - constants.K() * x);
}

float DragTrajectoryMath::YPositionAtXPositionPrincipalSpace(const WorldConstants& constants, float x,
                                                             float velocityX, float velocityY) const {
  const float k = constants.K();
  // The fraction is minus k times the terminal speed times the time to reach x. With the numbers
  // above, a terminal speed of 20 and velocityY 8, the height is (−5 + 8) · 40 / 10 = 12.
  return ((k * constants.TerminalVelocity.Magnitude() * x) / (k * x - velocityX) + velocityY) * x / velocityX;
}

core::Vector2 DragTrajectoryMath::WorldToPrincipalPosition(Vector3 position, Vector3 initialPosition,
                                                           const PlaneBasis& plane) const {
  return WorldToPrincipalVelocity(position - initialPosition, plane);
}

core::Vector3 DragTrajectoryMath::PrincipalToWorldPosition(Vector3 initialPosition, float x, float y,
                                                           const PlaneBasis& plane) const {
  return initialPosition + plane.xAxis * x + plane.yAxis * y;
}

core::Vector2 DragTrajectoryMath::WorldToPrincipalVelocity(Vector3 velocity, const PlaneBasis& plane) const {
  return {Dot(velocity, plane.xAxis), Dot(velocity, plane.yAxis)};
}

}  // namespace match
