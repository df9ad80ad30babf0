#include "match/simulation/receive/freeze_util.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/position_component.h"
#include "match/model/game_entity.h"
#include "match/simulation/ball/ball_parametric_movement_system.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/strokes/character_util.h"
#include "match/simulation/strokes/stroke_util.h"
#include "match/simulation/trajectory/ball_trajectory_util.h"
#include "match/simulation/trajectory/math_util.h"

namespace match::FreezeUtil {
namespace {

using core::Vector2;

Vector2 Ground(Vector3 v) { return {v.x, v.z}; }

// Returns the point on the ground over which the player strikes: halfway along the ball's path through their
// reach. The path ends early if the ball bounces a second time. Returns nullopt if it doesn't cross the
// reach.
std::optional<Vector2> FindPointBelowStroke(const ITrajectoryMath& math,
                                            const NewRudaraBallTrajectory& trajectory, const BallMotion& now,
                                            Vector3 center, float maxReach) {
  const Vector2 velocity = Ground(now.velocity);
  const auto crossing = MathUtil::GetIntersectionMedianPoint(
      velocity.y < 0 ? -1.f : 1.f, Ground(now.position - center), velocity, maxReach);
  if (!crossing) return std::nullopt;
  Vector2 middle = crossing->medianPoint;
  if (BallTrajectoryUtil::XZPositionAfter2ndBounce(math, trajectory,
                                                   Ground(center) + crossing->outgoingIntersectionPoint)) {
    const Vector2 bounce = Ground(trajectory.BouncePosition(2) - center);
    middle = (crossing->incomingIntersectionPoint + bounce) * 0.5f;
  }
  return Ground(center) + middle;
}

}  // namespace

std::optional<Contact> SolveCharacterBallIntersection(const ITrajectoryMath& math, float scaledFixedStep,
                                                      const GameEntity& ball, Vector3 playerPosition,
                                                      const GameplayAttributes& attributes) {
  const FlightStateComponent& flight = ball.flightState();
  const NewRudaraBallTrajectory& trajectory = flight.Trajectory();
  const Vector3 center = CharacterUtil::CharacterReachCenter(attributes, playerPosition);
  const float maxReach = CharacterUtil::MaxReach(attributes.Reach());
  const BallMotion now = trajectory.PositionAndVelocityAtTime(ball.ball().ParametricTime);
  if (!InsideSemiCapsule(maxReach, now.position, center)) return std::nullopt;

  const std::optional<Vector2> below = FindPointBelowStroke(math, trajectory, now, center, maxReach);
  if (!below) return std::nullopt;
  const WorldConstants& constants = *flight.Constants();
  const Vector3 approximate = BallTrajectoryUtil::GetBallPositionForXZPosition(
      constants, math, trajectory, *below,
      BallTrajectoryUtil::XZPositionAfter1stBounce(math, trajectory, *below));
  if (!InsideSemiCapsule(maxReach, approximate, center)) return std::nullopt;

  const SteppedPoint stepped = FindFixedSteppedStrokePoint(math, scaledFixedStep, approximate, ball);
  const Vector3 strokePoint = stepped.Position;
  const bool bounced = BallTrajectoryUtil::XZPositionAfter1stBounce(math, trajectory, Ground(strokePoint));
  const Vector3 velocityThere =
      BallTrajectoryUtil::BallVelocityAtXZPosition(constants, math, trajectory, *below, bounced);

  Contact contact{.ExtraTicks = stepped.Ticks, .StrokePoint = strokePoint};
  contact.StrokeType = StrokeUtil::AddDefaultStrokeTypeStrenght(StrokeUtil::GetStrokeContactStrokeType(
      attributes.LeftHanded(), false, false, !bounced, attributes.Reach(), center, strokePoint,
      {now.velocity.x, 0, now.velocity.z}));
  ScoreVariables& score = contact.ScoreVariables;
  score.BallSpeedAtStrokePosition = flight.BallPower() * Ground(velocityThere).Magnitude();
  score.BallHeight = strokePoint.y;
  score.BallRelativeHeight = strokePoint.y / attributes.Height();
  score.StrokeDistance = CharacterUtil::GetReachVector(strokePoint, center).Magnitude();
  score.Accuracy = StrokeUtil::GetAccuracy(contact.StrokeType, attributes);
  return contact;
}

bool InsideSemiCapsule(float maxReach, Vector3 ball, Vector3 center) {
  if (!(ball.z * center.z > 0)) return false;
  const Vector3 distance = ball - center;
  const float square = maxReach * maxReach;
  return distance.y >= 0 ? distance.SqrMagnitude() <= square
                         : ball.y >= 0 && Ground(distance).SqrMagnitude() <= square;
}

SteppedPoint FindFixedSteppedStrokePoint(const ITrajectoryMath& math, float scaledFixedStep,
                                         Vector3 approximate, const GameEntity& ball) {
  constexpr int32_t kMaxSteps = 10;
  const FlightStateComponent& flight = ball.flightState();
  const NewRudaraBallTrajectory& trajectory = flight.Trajectory();
  float time = ball.ball().ParametricTime, power = flight.BallPower();
  Vector3 before = trajectory.PositionAtTime(time);
  if (BallTrajectoryUtil::ComparePointsIntoPrincipalSpace(math, Ground(before), Ground(approximate),
                                                          trajectory) < 0) {
    for (int32_t tick = 1; tick <= kMaxSteps; ++tick) {
      BallParametricMovementSystem::Advance(trajectory, scaledFixedStep, time, power);
      const Vector3 after = trajectory.PositionAtTime(time);
      if ((before.z - approximate.z) * (after.z - approximate.z) <= 0) return {tick, before};
      before = after;
    }
  }
  return {0, approximate};
}

bool IsEarlyPoint(const GameEntity& ball, const GameEntity& player) {
  const auto [position, velocity] =
      ball.flightState().Trajectory().PositionAndVelocityAtTime(ball.ball().ParametricTime);
  const float past = position.z - player.position().Position.z;
  return (velocity.z < 0 ? -past : past) > 1;
}

}  // namespace match::FreezeUtil
