/*
 * Settles what becomes of a returned ball in a pop-a-barrel match and shows the gains and losses.
 * The detection system looks for a standing barrel in the ball's way, then, for bombs, for a bomb
 * box, and last for a landing. It writes the outcome to a PopABarrelCollision entity, which the
 * reward system reads in the same step, so detection has to come first. Hit points and respawn
 * ticks live in the barrel components, and the views are told when they change. Making a ball
 * invisible marks it as settled, and later steps pass it over.
 */
#include "modes/pop_a_barrel/collision_systems.h"

#include "engine/core/numbers.h"
#include "engine/core/scene_object.h"
#include "engine/physics/collider.h"
#include "engine/physics/world.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/pop_a_barrel_barrel_component.h"
#include "match/model/components/pop_a_barrel_barrel_reward_component.h"
#include "match/model/components/pop_a_barrel_bomb_box_component.h"
#include "match/model/components/pop_a_barrel_bomb_explosion_component.h"
#include "match/model/components/pop_a_barrel_collision_component.h"
#include "match/model/components/pop_a_barrel_end_game_component.h"
#include "match/model/components/pop_a_barrel_game_state_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/pop_a_barrel_game_state.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "metagame/model/minigames/minigame_progression.h"
#include "modes/minigames/object_layers.h"
#include "modes/pop_a_barrel/barrel_views.h"
#include "presentation/ball/ball_visual.h"

namespace modes {

using core::Vector3;
using match::GameEntity;
using match::GameStateEntity;
using match::PopABarrelCollisionComponent;
using CollisionMatcher = match::GameMatcher;
using CollisionStateMatcher = match::GameStateMatcher;

namespace {

// The part of the trajectory that the ball has flown since the last step, as parametric times. Empty if the
// ball was just struck.
struct Way {
  // From is capped at To because the last step's time may belong to the flight before the stroke.
  // With 1.8 left over and the new flight at 0.1, both become 0.1; without the cap the way would
  // run backwards.
  explicit Way(const GameEntity& ball)
      : To(ball.ball().ParametricTime),
        From(std::min(ball.warpedParametricTime().LastFrameParametricTime, To)) {}
  // To has to stay ahead of From: members are initialised in the order of their declaration, and
  // From is computed from To.
  float To, From;
};

// Sweeps a capsule between the ball's last and present positions, so a barrel that lies between
// them is found even if the ball is near it at neither step.
std::vector<physics::Collider*> ObjectsOnTheWay(const GameEntity& ball, float radius) {
  const auto& trajectory = ball.flightState().Trajectory();
  const Way way(ball);
  return physics::World::OverlapCapsule(trajectory.PositionAtTime(way.From),
                                        trajectory.PositionAtTime(way.To), radius,
                                        {.layers = 1u << kObjectColliderLayer});
}

// For the legacy detection: true if the ball is near.
bool IsBallNear(const GameEntity& ball, Vector3 center, float halfSize) {
  // Looks at the present position alone, not at the way since the last step.
  const Vector3 way = ball.flightState().Trajectory().PositionAtTime(ball.ball().ParametricTime) - center;
  // The largest difference decides, so the region is a cube, faces included. With a half size of
  // 1, a ball that is off by 0.9 on all three axes is near, although its distance is about 1.56.
  return std::max({std::abs(way.x), std::abs(way.y), std::abs(way.z)}) <= halfSize;
}

// The detection reads all three components without testing for them, so a match that lacks one
// must stay out of the group.
ecs::Group<GameStateEntity> PopABarrelMatches(match::Contexts& contexts) {
  return contexts.gameState.GetGroup(CollisionStateMatcher::AllOf(CollisionStateMatcher::PopABarrelGameState,
                                                                  CollisionStateMatcher::Clock,
                                                                  CollisionStateMatcher::PopABarrelEndGame));
}

}  // namespace

// The place comes from the visual, not from the trajectory, so a ball without a visual shows no
// explosion.
void ExplodeBomb(match::GameContext& game, const GameEntity& ball) {
  if (!ball.hasBallVisual()) return;
  const Vector3 place = ball.ballVisual().Position();
  for (const GameEntity& explosion : game.GetGroup(CollisionMatcher::PopABarrelBombExplosion))
    explosion.popABarrelBombExplosion().bombExplosion->Get<PopABarrelBombView>()->PlayExplosion(
        {place.x, 1, place.z});
}

// The range includes its start but not its end, so a bounce on the border of two steps counts
// once: 1.2 is outside 1.0 to 1.2 but inside 1.2 to 1.4. An empty way contains no landing.
bool HasJustLanded(const GameEntity& ball) {
  const float landing = ball.flightState().Trajectory().TimeTillNthBounce(1);
  const Way way(ball);
  return way.From <= landing && landing < way.To;
}

PopABarrelCollisionDetectionSystem::PopABarrelCollisionDetectionSystem(match::Contexts& contexts)
    : _contexts(contexts),
      _matches(PopABarrelMatches(contexts)),
      _balls(contexts.game.GetGroup(CollisionMatcher::AllOf(
          CollisionMatcher::Ball, CollisionMatcher::FlightState, CollisionMatcher::Owner))),
      _strokeFails(contexts.game.GetGroup(CollisionMatcher::MinigameStrokeFailedEvent)),
      _barrels(contexts.game.GetGroup(CollisionMatcher::PopABarrelBarrel)),
      _bombBoxes(contexts.game.GetGroup(CollisionMatcher::PopABarrelBombBox)) {}

void PopABarrelCollisionDetectionSystem::Execute() {
  // One finished match ends the step for all of them: no bomb explodes and no barrel is hit any
  // more.
  for (GameStateEntity& match : _matches)
    for (const GameEntity& ball : _balls)
      if (match.popABarrelEndGame().MatchFinished(ball, match.clock().Tick, _contexts.time.FixedStep)) return;
  // Has to precede the collisions. It makes the missed bombs invisible, so IsReturned turns them
  // down below and they can't count as landed in the same step too.
  if (!_strokeFails.IsEmpty()) ExplodeMissedBombs();
  for (GameStateEntity& match : _matches)
    for (GameEntity& ball : _balls)
      if (IsReturned(ball)) Collide(match, ball);
}

// The failed stroke isn't matched to a ball, so all bombs that are still visible go off.
void PopABarrelCollisionDetectionSystem::ExplodeMissedBombs() {
  for (GameEntity& ball : _balls) {
    if (!ball.isBomb() || ball.isInvisible()) continue;
    ExplodeBomb(_contexts.game, ball);
    // Set before the test for a visual, so that a bomb without one is settled as well.
    ball.isInvisible(true);
    if (!ball.hasBallVisual()) continue;
    ball.ballVisual().Visual->SetBombActive(false);
    ball.ballVisual().Visual->GetObject().SetActive(false);
  }
}

// Balls whose owner has a ball machine haven't been returned yet. The owner's id must belong to
// exactly one player entity, as Single is used.
bool PopABarrelCollisionDetectionSystem::IsReturned(const GameEntity& ball) const {
  return !ball.isInvisible() &&
         !_contexts.game.GetEntitiesWithPlayer(ball.owner().Id).Single().hasBallMachine();
}

// Barrels take precedence over bomb boxes, and only bombs are tested against boxes. An ordinary
// ball passes a box and flies on until it hits a barrel or lands.
void PopABarrelCollisionDetectionSystem::Collide(GameStateEntity& match, GameEntity& ball) {
  GameEntity* const barrel = FindBarrel(match, ball);
  GameEntity* const box = ball.isBomb() && !barrel ? FindBombBox(match, ball) : nullptr;
  // Nothing has happened yet, so the ball stays visible and is tested again in the next step.
  if (!barrel && !box && !HasJustLanded(ball)) return;
  // Without this the next step could find the same ball at the same barrel and take the damage off
  // twice.
  ball.isInvisible(true);

  // Counts as a miss unless a branch below replaces the whole value. An ordinary ball that merely
  // landed keeps it.
  PopABarrelCollisionComponent collision{.MissedTarget = true};
  if (box) {
    const core::Vector2 place = box->popABarrelBombBox().Position;
    collision = {.TargetCoordinates = std::make_shared<match::PopABarrelCoordinate>(place.x, place.y),
                 .IsBombBox = true};
    box->popABarrelBombBox().View->PlayExplosion();
  } else if (ball.isBomb()) {
    // Amends the value instead of replacing it, so MissedTarget stays true. That keeps
    // PopABarrelBarrelRewardSystem from paying for what a bomb breaks.
    collision.BombExplodeBarrels = true;
    BombExplodeBarrels(match, ball.flightState().Trajectory().PositionAtTime(ball.ball().ParametricTime));
    // After a direct hit the barrels show the bomb's work themselves, as they are broken with
    // bombBreak set.
    if (!barrel) ExplodeBomb(_contexts.game, ball);
  } else if (barrel) {
    collision = HitBarrel(match, *barrel);
  }
  GameEntity& event = _contexts.game.CreateEntity();
  event.isFixedLateDestroy(true);
  event.AddPopABarrelCollision(collision.BrokenBarrel, collision.MissedTarget, collision.TargetCoordinates,
                               collision.BombExplodeBarrels, collision.IsBombBox);
}

// Returns the first standing barrel that the ball touches, in the order of the group and not by
// distance, or null.
GameEntity* PopABarrelCollisionDetectionSystem::FindBarrel(const GameStateEntity& match,
                                                           const GameEntity& ball) const {
  constexpr float barrelRadius = 0.8f, positionError = 0.075f;
  const bool legacy = match.popABarrelGameState().LegacyCollisionDetection;
  const float radius = ball.ball().RadiusInFlight;
  std::vector<physics::Collider*> touched;
  if (!legacy) touched = ObjectsOnTheWay(ball, radius);
  for (GameEntity& entity : _barrels) {
    const match::PopABarrelBarrelComponent& barrel = entity.popABarrelBarrel();
    // A broken barrel keeps its entity while it waits to respawn, but balls pass through it.
    if (barrel.BarrelHitPoints < 1) continue;
    // The legacy cube is centred at its own half size above the court, so it stands on the ground.
    // A ball radius of 0.125 gives 0.125 + 0.8 + 0.075 = 1, a cube from height 0 to 2.
    const float halfSize = radius + barrelRadius + positionError;
    const bool hit =
        legacy ? IsBallNear(ball, {barrel.BarrelPosition.x, halfSize, barrel.BarrelPosition.y}, halfSize)
               : std::ranges::any_of(touched, [&](const physics::Collider* one) {
                   return barrel.BarrelView->IsColliderOwner(*one);
                 });
    if (hit) return &entity;
  }
  return nullptr;
}

GameEntity* PopABarrelCollisionDetectionSystem::FindBombBox(const GameStateEntity& match,
                                                            const GameEntity& ball) const {
  constexpr float boxRadius = 0.5f, boxHeight = 0.7f;
  const bool legacy = match.popABarrelGameState().LegacyCollisionDetection;
  std::vector<physics::Collider*> touched;
  // Swept with the box's radius instead of the ball's, so a bomb counts even if its centre passes
  // up to 0.5 from the collider.
  if (!legacy) touched = ObjectsOnTheWay(ball, boxRadius);
  for (GameEntity& entity : _bombBoxes) {
    const match::PopABarrelBombBoxComponent& box = entity.popABarrelBombBox();
    // The legacy cube reaches from 0.7 - 0.5 = 0.2 to 1.2 above the court. Unlike with barrels,
    // the ball's radius isn't added.
    const bool hit = legacy ? IsBallNear(ball, {box.Position.x, boxHeight, box.Position.y}, boxRadius)
                            : std::ranges::any_of(touched, [&](const physics::Collider* one) {
                                return box.View->IsColliderOwner(*one);
                              });
    if (hit) return &entity;
  }
  return nullptr;
}

PopABarrelCollisionComponent PopABarrelCollisionDetectionSystem::HitBarrel(const GameStateEntity& match,
                                                                           GameEntity& entity) const {
  match::PopABarrelBarrelComponent& barrel = entity.popABarrelBarrel();
  const core::Vector2 place = barrel.BarrelPosition;
  PopABarrelCollisionComponent collision{.TargetCoordinates =
                                             std::make_shared<match::PopABarrelCoordinate>(place.x, place.y)};
  // With 3 hit points and a damage of 2, the first hit leaves 1 and the second -1, which breaks
  // the barrel; UnSpawnBarrel then sets it to 0.
  barrel.BarrelHitPoints -= match.popABarrelGameState().State->BallDamage;
  if (barrel.BarrelHitPoints > 0) {
    barrel.BarrelView->SetHitPoints(barrel.BarrelHitPoints, barrel.TotalBarrelHitPoints, false, false);
  } else {
    // Filled in only on a break. While it is empty, the reward system pays for the hit alone.
    collision.BrokenBarrel = std::make_shared<match::PopABarrelBrokenBarrel>(
        barrel.SpawnInterval, barrel.TemplateQueueIndex, barrel.BarrelTemplate, place);
    UnSpawnBarrel(match, entity, false);
  }
  return collision;
}

// Breaks the barrels nearest to a bomb. If all of those are broken already, it breaks the next one that
// isn't.
void PopABarrelCollisionDetectionSystem::BombExplodeBarrels(GameStateEntity& match, Vector3 place) const {
  std::vector<GameEntity*> barrels = _barrels.GetEntities();
  // Court positions are flat, and their y is the world's z. Barrels at equal distance keep the
  // group's order.
  std::ranges::stable_sort(barrels, {}, [&](const GameEntity* barrel) {
    return Distance(barrel->popABarrelBarrel().BarrelPosition, core::Vector2{place.x, place.z});
  });
  match::PopABarrelGameState& state = *match.popABarrelGameState().State;
  int32_t broken = 0;
  // Broken barrels use up places too. With a BarrelExplosion of 2 and the nearest barrel already
  // broken, only the second one breaks; if both are broken, the loop goes on to the first that
  // stands.
  for (int32_t i = 0; i < int32_t(barrels.size()) && (i < state.BombTemplate.BarrelExplosion || broken == 0);
       ++i) {
    GameEntity& barrel = *barrels[size_t(i)];
    if (barrel.popABarrelBarrel().BarrelHitPoints < 1) continue;
    UnSpawnBarrel(match, barrel, true);
    ++broken;
  }
  state.Result.BrokenBarrelByBombCount += broken;
}

void PopABarrelCollisionDetectionSystem::UnSpawnBarrel(const GameStateEntity& match, GameEntity& entity,
                                                       bool bombBreak) const {
  match::PopABarrelBarrelComponent& barrel = entity.popABarrelBarrel();
  barrel.BarrelHitPoints = 0;
  barrel.BarrelView->SetHitPoints(0, barrel.TotalBarrelHitPoints, bombBreak, false);
  // An interval of 75.9 is cut to 75 and leaves 15 seconds.
  const int32_t seconds = core::TruncToInt32(barrel.RespawnInterval) % 60;  // whole minutes are ignored
  barrel.BarrelRespawnTick =
      match.clock().Tick + core::SecondsToTicks(float(seconds), _contexts.time.FixedStep);
}

PopABarrelBarrelRewardSystem::PopABarrelBarrelRewardSystem(match::Contexts& contexts)
    : _collisions(contexts.game.GetGroup(CollisionMatcher::PopABarrelCollision)),
      _rewards(contexts.game.GetGroup(CollisionMatcher::PopABarrelBarrelReward)),
      _matches(PopABarrelMatches(contexts)) {}

void PopABarrelBarrelRewardSystem::Execute() {
  // SetupPopABarrel creates the holder only if its setup brings Rewards, so having none is a
  // normal case.
  const GameEntity* const holder = _rewards.GetSingleEntity();
  if (!holder) return;
  IPopABarrelRewards& rewards = *holder->popABarrelBarrelReward().barrelRewardViewController;
  for (const GameStateEntity& match : _matches) {
    const match::PopABarrelGameState& state = *match.popABarrelGameState().State;
    // Catches up by one loss a step: if a match has two new entries, LoseRewards is called in this
    // step and again in the next.
    if (state.Result.MissedRewardsInBarrelTrack.size() > _missedRewardsLength) {
      ++_missedRewardsLength;
      return rewards.LoseRewards();
    }
    for (const GameEntity& event : _collisions) {
      const PopABarrelCollisionComponent& collision = event.popABarrelCollision();
      if (collision.MissedTarget) return;
      const match::PopABarrelBarrelTemplate* const barrel =
          collision.BrokenBarrel ? state.FindTemplate(collision.BrokenBarrel->BarrelTemplate) : nullptr;
      // Hit and break add up. With 10 for a hit and 25 for the break, the hit that breaks the
      // barrel brings 35 and an earlier one 10.
      const int32_t xp = (collision.IsBombBox ? state.ExperiencePoints.SuccessfulBombHitXP
                                              : state.ExperiencePoints.SuccessfulBarrelHitXP) +
                         (barrel ? barrel->BarrelBreakXP : 0);
      if (xp > 0) rewards.GiveXp(xp);
      if (barrel && barrel->Rewards.Amount > 0)
        rewards.GiveReward(metagame::GetRewardKind(barrel->Rewards.RewardKind, barrel->Rewards.RewardGroup),
                           barrel->Rewards.Amount);
    }
  }
}

// Detection is named first because the reward system reads the events it creates.
void RegisterCollisionSystems(match::SystemRegistry& registry) {
  match::AddSystems<PopABarrelCollisionDetectionSystem, PopABarrelBarrelRewardSystem>(registry);
}

}  // namespace modes
