/*
 * Chooses where a player goes when no stroke is possible, so that they still react believably. The
 * places lie on the line to a target that the caller supplies, at a share set by the time
 * available against the time to run. A ball that gets past the player is treated apart, since
 * there is nothing to chase.
 */
#include "match/simulation/receive/unreachable_ball.h"

#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/game_entity.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/trajectory/geometry_line_rect_clamp_util.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match::UnreachableBall {
namespace {

constexpr float kMostOfTheWay = 0.9f;

float ResponseTime(const GameEntity& player) {
  return player.gameplayAttributes().CharacterAttributes->ResponseTime();
}

float RunningTime(const GameEntity& player, Vector3 from, Vector3 to) {
  return core::Distance(from, to) / player.speed().Value;
}

// The last bounce is the one that ends the point.
float TimeTillLastBounce(const GameEntity& ball) {
  return ball.flightState().Trajectory().TimeTillNthBounce(ball.isValidTrajectory() ? 2 : 1);
}

}  // namespace

bool IsFlyBy(const GameEntity& player, const GameEntity& ball) {
  const GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
  const float ready = attributes.UnableToSwing() *
                      attributes.StringSkillsAttributes().QuickCatch.GetUnableToSwingMultiplier();
  // Distances from z = 0 are compared without their sign, so the test works at both ends of the
  // court: a ball at −13 has passed a player at −12. Equal distances don't count as passed.
  return std::abs(ball.flightState().Trajectory().PositionAtTime(ready).z) >
         std::abs(player.position().Position.z);
}

Vector3 GetChasePosition(const GameEntity& player, const GameEntity& ball, Vector3 position) {
  const Vector3 start = player.position().Position;
  if (IsFlyBy(player, ball)) return start;
  // With no distance to run, the running time would be zero and the division below would have no
  // meaning.
  if (position == start) return position;
  const float time = std::max(TimeTillLastBounce(ball) - ResponseTime(player), 0.f);
  return core::Lerp(start, position, std::min(kMostOfTheWay, time / RunningTime(player, start, position)));
}

// The way has two legs: towards `letPosition` until the player reacts to the net touch, then from
// the place reached towards `position`. Only the second leg is capped.
Vector3 GetLetReception(const GameEntity& player, const GameEntity& ball, Vector3 position,
                        Vector3 letPosition, float timeTillLetReaction) {
  const Vector3 start = player.position().Position;
  // The same guard against a zero running time as in GetChasePosition; a ball that flies by leaves
  // the player on the course they had.
  if (letPosition == start || IsFlyBy(player, ball)) return letPosition;
  const float response = ResponseTime(player);
  const float timeTillNet = std::max(timeTillLetReaction - response, 0.f);
  const Vector3 atNet = core::Lerp(start, letPosition, timeTillNet / RunningTime(player, start, letPosition));
  const float timeAfterNet = TimeTillLastBounce(ball) - timeTillLetReaction;
  const float share =
      timeAfterNet / (RunningTime(player, atNet, position) - std::max(response - timeTillLetReaction, 0.f));
  return core::Lerp(atNet, position, std::min(kMostOfTheWay, share));
}

Vector3 GetNotCrossNetReception(const GameEntity& player, const GameEntity& ball, Vector3 position,
                                const core::Rect& walkArea) {
  const Vector3 start = player.position().Position;
  const float time = RunningTime(player, start, position) + ResponseTime(player);
  const Vector3 end = core::Lerp(start, position, ball.flightState().Trajectory().CrossNetTime() / time);
  // An end within the walk area is kept as it is. Otherwise the start is passed along too, since
  // the clamp works on the line between both.
  if (walkArea.Contains({end.x, end.z})) return end;
  return GeometryLineRectClampUtil::ClampPosition(walkArea, {start.x, start.z}, {end.x, end.z});
}

}  // namespace match::UnreachableBall
