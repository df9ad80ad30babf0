/*
 * Works out serve tosses and relates ground points to a flight by projecting them onto the
 * flight's vertical plane. The comparisons measure along that plane from the launch. The velocity
 * and position lookups measure from the launch or the first bounce, whichever starts the stretch
 * in question, and leave the drag formulas to ITrajectoryMath.
 */
#include "match/simulation/trajectory/ball_trajectory_util.h"

namespace match::BallTrajectoryUtil {
namespace {

// Returns the flight's plane shortly after the net, from where on the ball no longer changes direction.
PlaneBasis PlaneBehindNet(const NewRudaraBallTrajectory& trajectory) {
  return trajectory.Plane(trajectory.CrossNetTime() + 0.1f);
}

bool AfterBounce(const ITrajectoryMath& math, const NewRudaraBallTrajectory& trajectory, Vector2 point,
                 int bounce) {
  // Both distances must use the same plane and origin, or they could not be compared.
  const PlaneBasis plane = PlaneBehindNet(trajectory);
  const Vector3 origin = trajectory.PositionAtTime(0);
  return XZWorldPositionToXPrincipalSpace(math, plane, origin, point) >
         math.WorldToPrincipalPosition(trajectory.BouncePosition(bounce), origin, plane).x;
}

}  // namespace

Vector3 GetThrowInitialVelocity(float rise, float time, const WorldConstants& constants) {
  const float k = constants.K();
  // Solves rise = (v·t + k·y·t²) / (1 + k·t) for v, where y is the terminal velocity's vertical
  // part, negative when it points down. A rise of 1 in 0.5 seconds with k = 0.5 and y = −20 needs
  // 2 + 0.5 + 5 = 7.5. The time must not be 0.
  return {0, (rise / time + k * rise) - (k * constants.TerminalVelocity.y) * time, 0};
}

Vector3 BallPositionOnPlayerHands(Vector3 character, float height) {
  return {character.x, height * 0.75f, character.z};
}

Vector3 GetThrowStrokeContactPoint(Vector3 character, float height, bool isUnderarmServe) {
  const Vector3 hands = BallPositionOnPlayerHands(character, height);
  // For a height of 1.8 the hands are at 1.35 and an overarm contact is at 2.7. An underarm
  // contact stays at 0.3 whatever the height.
  return {hands.x, isUnderarmServe ? 0.3f : height * 1.5f, hands.z};
}

float XZWorldPositionToXPrincipalSpace(const ITrajectoryMath& math, const PlaneBasis& plane,
                                       Vector3 planeOrigin, Vector2 point) {
  // The y of a ground point is the world's z.
  return math.WorldToPrincipalPosition({point.x, 0, point.y}, planeOrigin, plane).x;
}

int ComparePointsIntoPrincipalSpace(const ITrajectoryMath& math, Vector2 first, Vector2 second,
                                    const NewRudaraBallTrajectory& trajectory) {
  const PlaneBasis plane = PlaneBehindNet(trajectory);
  const Vector3 origin = trajectory.PositionAtTime(0);
  const float a = XZWorldPositionToXPrincipalSpace(math, plane, origin, first);
  const float b = XZWorldPositionToXPrincipalSpace(math, plane, origin, second);
  return a > b ? 1 : a < b ? -1 : 0;
}

bool XZPositionAfter1stBounce(const ITrajectoryMath& math, const NewRudaraBallTrajectory& trajectory,
                              Vector2 point) {
  return AfterBounce(math, trajectory, point, 1);
}

bool XZPositionAfter2ndBounce(const ITrajectoryMath& math, const NewRudaraBallTrajectory& trajectory,
                              Vector2 point) {
  return AfterBounce(math, trajectory, point, 2);
}

Vector3 BallVelocityAtXZPosition(const WorldConstants& constants, const ITrajectoryMath& math,
                                 const NewRudaraBallTrajectory& trajectory, Vector2 point,
                                 bool after1stBounce) {
  const PlaneBasis plane = PlaneBehindNet(trajectory);
  // Bounce 0 stands for the launch here.
  const BallMotion start = trajectory.PositionAndVelocityAtBounce(after1stBounce ? 1 : 0);
  const float way = XZWorldPositionToXPrincipalSpace(math, plane, start.position, point);
  const float speed = math.WorldToPrincipalVelocity(start.velocity, plane).x;
  const float time = math.TimeToReachXInPrincipalSpace(constants, speed, way);
  // The time found counts from the start of the stretch, while VelocityAtTime counts from the
  // launch. A point reached 0.5 seconds after a bounce at 0.8 is therefore looked up at 1.3.
  return trajectory.VelocityAtTime(time + trajectory.TimeTillNthBounce(after1stBounce ? 1 : 0));
}

Vector3 GetBallPositionForXZPosition(const WorldConstants& constants, const ITrajectoryMath& math,
                                     const NewRudaraBallTrajectory& trajectory, Vector2 point,
                                     bool after1stBounce) {
  const PlaneBasis plane = PlaneBehindNet(trajectory);
  const BallMotion start = trajectory.PositionAndVelocityAtBounce(after1stBounce ? 1 : 0);
  const float way = XZWorldPositionToXPrincipalSpace(math, plane, start.position, point);
  const Vector2 velocity = math.WorldToPrincipalVelocity(start.velocity, plane);
  // The height follows from the distance directly, without a time, and is relative to the start of
  // the stretch.
  const float height = math.YPositionAtXPositionPrincipalSpace(constants, way, velocity.x, velocity.y);
  // The result lies in the flight's plane, so a point beside the path yields the ball's position
  // level with it, not one straight above the point.
  return math.PrincipalToWorldPosition(start.position, way, height, plane);
}

}  // namespace match::BallTrajectoryUtil
