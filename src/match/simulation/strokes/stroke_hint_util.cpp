/*
 * Chooses a practice hint, either from a ball's flight and the area it should have hit, or from a
 * landing point and its target, and decides in which step to show it. Depth is the world's z with
 * the net at z = 0, which a Vector2 holds in y.
 */
#include "match/simulation/strokes/stroke_hint_util.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/contexts.h"
#include "match/model/game_entity.h"
#include "match/simulation/trajectory/geometry_util.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match::StrokeHintUtil {

using core::Vector2;
using core::Vector3;

StrokeHint GetHint(const GameEntity& ballEntity, const core::Rect& inbounds) {
  const NewRudaraBallTrajectory& trajectory = ballEntity.flightState().Trajectory();
  const Vector3 start = trajectory.PositionAtTime(0), bounce = trajectory.BouncePosition(1);
  const Vector2 middle = inbounds.Center();

  // These two tests go from worst to mildest. From z = -10 with the area's middle at 6, a bounce
  // at -12 went backwards, and one at -2 stayed on the near side of the net.
  if ((middle.y - start.z) * (bounce.z - start.z) <= 0) return StrokeHint::SwipeUpwards;
  if (middle.y * bounce.z <= 0) return start.z > 0 ? StrokeHint::None : StrokeHint::SwipeFarther;

  // If a shot of this length couldn't land inside in any direction, it was too long.
  const Vector2 from{start.x, start.z}, shot = Vector2{bounce.x, bounce.z} - from, wanted = middle - from;
  if (GeometryUtil::RectCircleIntersectionCount(from, shot.Magnitude(), inbounds) != 2)
    return StrokeHint::SwipeShorter;
  // The sign of the cross product tells on which side of the shot the middle lies. A shot of (-5,
  // 20) with (0, 16) wanted gives 20 * 0 + 5 * 16 = 80, so the player should aim further right.
  return shot.y * wanted.x - shot.x * wanted.y > 0 ? StrokeHint::SwipeRight : StrokeHint::SwipeLeft;
}

StrokeHint GetHint(Vector3 landingPoint, Vector3 targetPoint) {
  const float x = landingPoint.x - targetPoint.x, z = landingPoint.z - targetPoint.z;
  // The larger offset decides, and a tie counts as sideways. The signs suit a player who hits
  // towards positive z.
  if (std::abs(x) >= std::abs(z)) return x > 0 ? StrokeHint::SwipeLeft : StrokeHint::SwipeRight;
  return z > 0 ? StrokeHint::SwipeShorter : StrokeHint::SwipeFarther;
}

std::string_view GetHintMessage(StrokeHint hint) {
  switch (hint) {
    case StrokeHint::SwipeRight: return "gameplay_hint_aim_further_right";
    case StrokeHint::SwipeLeft: return "gameplay_hint_aim_further_left";
    case StrokeHint::SwipeFarther: return "gameplay_hint_swipe_farther";
    case StrokeHint::SwipeUpwards: return "gameplay_hint_swipe_upwards";
    default: return "gameplay_hint_swipe_shorter";
  }
}

bool IsDue(const Contexts& contexts, const GameEntity& ball) {
  constexpr float share = 0.8f;  // of the time until the bounce
  const FlightStateComponent& flight = ball.flightState();
  const float due = share * flight.Trajectory().TimeTillNthBounce(1), now = ball.ball().ParametricTime;
  // True when this step passed the due time: if that is 0.8 and a step adds 0.02, then 0.81
  // qualifies, as 0.79 came before, but 0.83 doesn't.
  return now >= due && now - flight.BallPower() * contexts.ScaledFixedStep() < due;
}

}  // namespace match::StrokeHintUtil
