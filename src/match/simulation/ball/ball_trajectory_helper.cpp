/*
 * Judges a shot by the trajectory in the ball's flight state, which must exist before the
 * functions that take an entity are called. These combine two questions: whether the ball crosses
 * the net, and whether its first bounce is in the target. Nothing is changed on the ball;
 * BallStrokeSystem stores the result itself.
 */
#include "match/simulation/ball/ball_trajectory_helper.h"

#include "match/model/components/flight_state_component.h"
#include "match/model/game_entity.h"
#include "match/simulation/config/official_review.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match::BallTrajectoryHelper {

Evaluation EvaluateBallTrajectory(const core::Rect& inboundsRect, const GameEntity& ballEntity) {
  const NewRudaraBallTrajectory& trajectory = ballEntity.flightState().Trajectory();
  const bool inside = BallWillLandInBounds(inboundsRect, trajectory);
  // Kept apart because a ball can land inside without crossing the net: the result is then {false,
  // true}.
  return {inside && trajectory.CrossNet(), inside};
}

bool BallWillLandInBounds(const core::Rect& inboundsRect, const NewRudaraBallTrajectory& trajectory) {
  const auto [position, velocity] = trajectory.PositionAndVelocityAtBounce(1);
  return official_review::BallLandedInsideRect(official_review::BallEllipse::FromBounce(position, velocity),
                                               inboundsRect);
}

bool BallWillLandInBounds(core::Vector2 targetCenter, float targetRadius,
                          const NewRudaraBallTrajectory& trajectory) {
  const core::Vector3 landing = trajectory.BouncePosition(1);
  // Height is dropped, and the edge counts: a landing at x 5, z 12 is 5 away from a centre of (2,
  // 8), so a radius of 5 accepts it.
  return core::Distance(core::Vector2{landing.x, landing.z}, targetCenter) <= targetRadius;
}

bool QuickEvaluateBallTrajectory(const core::Rect& inboundsRect, const GameEntity& ballEntity) {
  const NewRudaraBallTrajectory& trajectory = ballEntity.flightState().Trajectory();
  // The net comes first, so a ball that fails there needs no bounce calculation.
  return trajectory.CrossNet() && BallWillLandInBounds(inboundsRect, trajectory);
}

bool QuickEvaluateBallTrajectory(core::Vector2 targetCenter, float targetRadius,
                                 const GameEntity& ballEntity) {
  const NewRudaraBallTrajectory& trajectory = ballEntity.flightState().Trajectory();
  return trajectory.CrossNet() && BallWillLandInBounds(targetCenter, targetRadius, trajectory);
}

}  // namespace match::BallTrajectoryHelper
