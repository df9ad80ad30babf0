/*
 * Works out where each stroke's ball should land and stores it in the stroke's TargetPosition.
 * Execute points the aim at the net, GetTargetPosition turns the swipe's length into a point along
 * that aim, and TryAdjustTargetWithSwipeAssist may pull the point back to an edge of the area that
 * GetInboundsRect picks. The net runs along z = 0, and wherever a Rect or Vector2 is used, its y
 * holds the world's z. A player needs both StrokeInfo and StrokeContact before this runs, or is
 * passed over.
 */
#include "match/simulation/strokes/compute_target_position_system.h"

#include "match/model/components/player_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/components/swipe_assist_config_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/config/swipe_assist.h"
#include "match/simulation/systems/add_system.h"

namespace match {

using core::Vector2;
using core::Vector3;

namespace {

constexpr float kRallySwipeScale = 1.2f, kServeSwipeScale = 0.66f;
// Applies after scaling. A rally swipe of 200 reaches 1.2 * 200 / 54 - 1.85 = 2.59 metres past the
// net, the same swipe on a serve only 0.66 * 200 / 54 - 1.85 = 0.59.
constexpr float kSwipeLengthPerMetre = 54;
constexpr float kErrorPreNetInMeters = 1.8518518f;  // a swipe this long lands on the net's line

// The distance is measured along the direction, not along z. It is negative for a swipe too short
// to reach the net, which puts the point on the hitter's side.
Vector3 BehindNet(float netX, Vector3 direction, float distance) {
  return Vector3{netX, 0, 0} + direction.Normalized() * distance;
}

}  // namespace

ComputeTargetPositionSystem::ComputeTargetPositionSystem(Contexts& contexts,
                                                         std::shared_ptr<const GameplayConfig> config)
    : OccasionalSystem(contexts.game.GetGroup(GameMatcher::StrokeInfo)),
      _contexts(contexts),
      _config(std::move(config)),
      _balls(contexts.game.GetGroup(GameMatcher::Ball)),
      _strokers(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Team, GameMatcher::StrokeInfo, GameMatcher::StrokeContact))),
      _gameStates(contexts.gameState.GetGroup(GameStateMatcher::Rules)) {}

void ComputeTargetPositionSystem::Execute() {
  if (_balls.IsEmpty()) return;
  for (const GameStateEntity& gameState : _gameStates)
    for (GameEntity& player : _strokers) {
      StrokeInfoComponent& stroke = player.strokeInfo();
      Vector3 aim = stroke.AimDirection;
      // Equal signs mean that the aim leads away from the net. Only this local copy is mirrored;
      // the stroke's AimDirection keeps its sign.
      if (aim.z * player.strokeContact().StrokePoint.z > 0) aim.z = -aim.z;  // always over the net
      const Vector3 target = GetTargetPosition(player, aim, gameState.rules().Rules->GetCourtLimits().width);
      stroke.TargetPosition = TryAdjustTargetWithSwipeAssist(target, aim, player, gameState);
    }
}

Vector3 ComputeTargetPositionSystem::GetTargetPosition(const GameEntity& player, Vector3 aim,
                                                       float courtWidth) const {
  const Vector3 strokePoint = player.strokeContact().StrokePoint;
  const float scale = player.hasServing() ? kServeSwipeScale : kRallySwipeScale;
  const float distance =
      scale * player.strokeInfo().SwipeLength / kSwipeLengthPerMetre - kErrorPreNetInMeters;
  const float netX = _config->TrajectoryMath->GetXAxisIntersectionX(aim, strokePoint);
  const float halfWidth = 0.5f * courtWidth;
  if (std::abs(netX) <= halfWidth) return BehindNet(netX, aim, distance);

  // The aim crosses the net's line outside the court: the shot keeps its direction, and is as long as one
  // over the court's edge.
  const float sideX = netX >= 0 ? halfWidth : -halfWidth;
  // Leads from the stroke point to the court's edge on the net's line. From (0, 0, -10) with a
  // half width of 4 it is (4, 0, 10), 10.77 long; with a distance of 2 the shot becomes 12.77
  // long, laid along the player's own aim.
  const Vector3 toSide{sideX - strokePoint.x, 0, -strokePoint.z};
  return strokePoint + aim.Normalized() * core::Distance(strokePoint, BehindNet(sideX, toSide, distance));
}

Vector3 ComputeTargetPositionSystem::TryAdjustTargetWithSwipeAssist(Vector3 target, Vector3 aim,
                                                                    const GameEntity& player,
                                                                    const GameStateEntity& gameState) const {
  if (!player.hasSwipeAssistConfig()) return target;
  const SwipeAssist& assist = *player.swipeAssistConfig().swipeAssist;
  const Vector3 strokePoint = player.strokeContact().StrokePoint;
  // A target that hasn't crossed the net is left alone, so assist never rescues a swipe that was
  // too short.
  if (assist.MaxIterations < 1 || target.z * strokePoint.z >= 0) return target;
  const core::Rect inbounds = GetInboundsRect(player, gameState);
  if (inbounds.Contains({target.x, target.z})) return target;

  const Vector3 clamped = GetClampedTargetOnRect(strokePoint, aim.Normalized(), inbounds);
  // The limit for pulling a target back. With a multiplier of 0.95 and 3 iterations, a shot of 20
  // metres may shrink to 20 * 0.857 = 17.15; if the edge is nearer than that, the original target
  // stands and the stroke goes out.
  const float shortest = core::Distance(target, strokePoint) *
                         core::Pow(assist.ReduceMultiplier, static_cast<float>(assist.MaxIterations));
  return core::Distance(clamped, strokePoint) >= shortest ? clamped : target;
}

core::Rect ComputeTargetPositionSystem::GetInboundsRect(const GameEntity& player,
                                                        const GameStateEntity& gameState) const {
  // An area set for this player takes precedence over the rules, and the first one found is used.
  for (const GameStateEntity& area : _contexts.gameState.GetEntitiesWithInboundsArea(player.player().Id))
    return area.rect().Value;
  const Rules& rules = *gameState.rules().Rules;
  const Team team = player.team().Team;
  if (!player.hasServing()) return rules.GetRallyInboundsRect(team);
  const ScoreComponent& score = gameState.score();
  return rules.GetServeInboundsRect(score.ScoreTeamA, score.ScoreTeamB, team);
}

Vector3 ComputeTargetPositionSystem::GetClampedTargetOnRect(Vector3 origin, Vector3 direction,
                                                            const core::Rect& rect) {
  const Vector2 way = Vector2{direction.x, direction.z}.Normalized();
  // From x = 0, z = -10 along (0.28, 0.96), an edge at x = 4 is 14.29 away and one at z = 12 is
  // 22.92, so the line stops at (4, 3.71). If way.x is zero, the division gives infinity or NaN,
  // the comparison below fails, and toZ is used.
  const float toX = std::abs(((way.x > 0 ? rect.XMax() : rect.XMin()) - origin.x) / way.x);
  const float toZ = std::abs(((way.y > 0 ? rect.YMax() : rect.YMin()) - origin.z) / way.y);
  const float distance = toX < toZ ? toX : toZ;
  return {origin.x + way.x * distance, origin.y, origin.z + way.y * distance};
}

void RegisterComputeTargetPositionSystem(SystemRegistry& registry) {
  AddSystem<ComputeTargetPositionSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<ComputeTargetPositionSystem>(build.Contexts, build.Config);
  });
}

}  // namespace match
