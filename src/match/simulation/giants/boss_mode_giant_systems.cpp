/*
 * Judges which of the opponent's bounces hit a giant's active target, weakens the giant to match
 * and delays the first serve. The target and winner systems share JudgeBounce and the counters in
 * BossModeGiantComponent, where LastCheck keeps them from counting one stroke twice. ChooseTarget
 * must follow each change of these counters, because the active index is derived from them. The
 * debuff system reads the result through ShrinkProgress.
 */
#include "match/simulation/giants/boss_mode_giant_systems.h"

#include "match/ecs/remove_present.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/boss_mode_giant_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/ball/ball_trajectory_helper.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/giants/boss_mode_stat_mods.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

namespace {

using G = GameMatcher;

// Targets come in order, so the number hit is also the next index. With 5 targets, 2 hit and a
// limit of 2 per rally, a new rally gets index 2, but the rally that made both hits gets -1. A
// limit of 0 or less means none.
void ChooseTarget(BossModeGiantComponent& giant) {
  const bool hasOne = giant.TargetsHit < static_cast<int32_t>(giant.Targets.size()) &&
                      (giant.MaxRallyTargets <= 0 || giant.TargetsHitThisRally < giant.MaxRallyTargets);
  giant.ActiveTargetIndex = hasOne ? giant.TargetsHit : -1;
}

int32_t StrokesInRally(const GameEntity& giant) {
  return giant.hasRallyPlayerStrokeCounter() ? giant.rallyPlayerStrokeCounter().count : 0;
}

// Counts the ball if it lands in the giant's target, at most once per stroke of the giant: a corrected client
// sees the same bounce again.
void JudgeBounce(GameEntity& entity, const GameEntity& ball) {
  BossModeGiantComponent& giant = entity.bossModeGiant();
  const int32_t strokes = StrokesInRally(entity);
  if (strokes < 1 || giant.ActiveTargetIndex < 0) return;  // serves don't count
  // LastCheck holds the giant's stroke count at the last hit, so nothing more counts until the
  // giant strikes again. The owner test leaves out the giant's own shots.
  if (ball.owner().Id == entity.player().Id || giant.LastCheck == strokes) return;
  // The ball's radius is added so that touching the rim is enough: scale 0.5 and a ball of 0.03
  // give 0.5 * 1.2 + 0.03 = 0.63.
  const float radius =
      giant.Targets[size_t(giant.ActiveTargetIndex)].scale * kGiantTargetRadius + ball.ball().RadiusInFlight;
  if (!BallTrajectoryHelper::QuickEvaluateBallTrajectory(TargetCenterOf(entity, giant.ActiveTargetIndex),
                                                         radius, ball))
    return;
  giant.LastCheck = strokes;
  ++giant.TargetsHit;
  ++giant.TargetsHitThisRally;
  ChooseTarget(giant);
}

// Takes back a hit if the giant volleyed the ball: a client sees the bounce before it learns of the volley.
void TakeBackVolleyed(GameEntity& entity, const GameEntity& ball) {
  BossModeGiantComponent& giant = entity.bossModeGiant();
  const bool hasVolleyed = ball.owner().Id == entity.player().Id && IsVolley(ball.flightState().StrokeType());
  // The volley has itself raised the stroke count: a hit noted at 3 is taken back at 4. Without
  // the test for LastCheck < 1, the reset value -1 would match a count of 0. Resetting LastCheck
  // below stops a second deduction.
  if (!hasVolleyed || giant.LastCheck < 1 || giant.LastCheck != StrokesInRally(entity) - 1) return;
  giant.LastCheck = -1;
  --giant.TargetsHit;
  --giant.TargetsHitThisRally;
  ChooseTarget(giant);
}

}  // namespace

// The sign of the giant's z picks the half: a y of 5 becomes -5 while the giant is at z = -9. An
// index of -1 makes at() throw, so check ActiveTargetIndex first.
core::Vector2 TargetCenterOf(const GameEntity& giant, int32_t index) {
  const core::Vector2 center = giant.bossModeGiant().Targets.at(size_t(index)).center;
  return {center.x, std::copysign(center.y, giant.position().Position.z)};
}

BossModeGiantTargetSystem::BossModeGiantTargetSystem(Contexts& contexts)
    : _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::Owner))),
      _giants(contexts.game.GetGroup(G::AllOf(G::Player, G::Position, G::BossModeGiant))) {}

bool BossModeGiantTargetSystem::HasJustBounced(const GameEntity& ball) {
  const float now = ball.ball().ParametricTime, bounce = ball.flightState().Trajectory().TimeTillNthBounce(1);
  const auto [last, isNew] = _lastTimes.try_emplace(ball.ball().Id, now);
  const float before = std::exchange(last->second, now);
  return !isNew && before <= bounce && bounce < now;
}

void BossModeGiantTargetSystem::Execute() {
  for (GameEntity& entity : _giants) {
    BossModeGiantComponent& giant = entity.bossModeGiant();
    // Before the giant's first stroke the rally counters restart, while TargetsHit carries over.
    // ChooseTarget then reopens a target that the rally limit had closed.
    if (StrokesInRally(entity) < 1) {
      giant.TargetsHitThisRally = 0;
      giant.LastCheck = -1;
    }
    ChooseTarget(giant);
    for (const GameEntity& ball : _balls) {
      TakeBackVolleyed(entity, ball);
      if (HasJustBounced(ball)) JudgeBounce(entity, ball);
    }
  }
}

BossModeGiantWinnerSystem::BossModeGiantWinnerSystem(Contexts& contexts)
    : _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::Owner))),
      _giants(contexts.game.GetGroup(G::AllOf(G::Player, G::Position, G::BossModeGiant))),
      _points(contexts.gameState.GetGroup(GameStateMatcher::Point)) {}

void BossModeGiantWinnerSystem::Execute() {
  // No bounce time is tested here, only the flight. This repeats in each step while a point
  // exists, and LastCheck keeps the hit single.
  if (_points.IsEmpty()) return;
  for (GameEntity& giant : _giants)
    for (const GameEntity& ball : _balls) JudgeBounce(giant, ball);
}

BossModeGiantDebuffSystem::BossModeGiantDebuffSystem(Contexts& contexts)
    : _giants(contexts.game.GetGroup(G::AllOf(G::BossModeGiant, G::GameplayAttributes))) {}

void BossModeGiantDebuffSystem::Execute() {
  for (GameEntity& entity : _giants) {
    const BossModeGiantComponent& giant = entity.bossModeGiant();
    // A stat without an initial factor starts at 1; one without a final factor keeps its initial
    // one. From 1.5 to 0.5, a progress of 0.5 gives 1.0.
    const auto factor = [&](std::string_view key) {
      const std::string name(key);
      const auto first = giant.InitialStats.find(name), last = giant.FinalStats.find(name);
      const float from = first == giant.InitialStats.end() ? 1 : first->second;
      const float to = last == giant.FinalStats.end() ? from : last->second;
      return core::Lerp(from, to, giant.ShrinkProgress());
    };
    GameplayAttributes& attributes = *entity.gameplayAttributes().CharacterAttributes;
    BossModeStatMods::ApplyStrokeAndSpeedModifiers(attributes, factor);
    float& stamina = attributes.PhysicsAttributes().Stamina;
    // Stamina is overwritten in place, so its first value is kept: scaling the current one would
    // compound the factor in each step. A negative value means nothing is stored yet.
    if (_stamina < 0) _stamina = stamina;
    stamina = _stamina * factor("Stamina");
  }
}

BossModeServeHoldSystem::BossModeServeHoldSystem(Contexts& contexts)
    : _contexts(contexts),
      _giants(contexts.game.GetGroup(G::AllOf(G::BossModeGiant, G::Position))),
      _held(contexts.gameState.GetGroup(GameStateMatcher::StartWithoutRally)) {}

void BossModeServeHoldSystem::Execute() {
  constexpr float margin = 0.25f;
  if (_giants.IsEmpty() || _held.IsEmpty()) return;
  float seconds = IntroSeconds + margin;
  for (GameEntity& giant : _giants) {
    seconds += giant.bossModeGiant().ServeHoldExtraSeconds;
    // try_emplace stores the position only the first time and later returns the stored one, which
    // pins the giant to that place.
    giant.position().Position = _places.try_emplace(&giant, giant.position().Position).first->second;
    giant.isJogging(false);
    ecs::RemoveIfPresent(giant, {G::PendingAutomaticWalk, G::Movement});
  }
  _contexts.time.RequireStepIn(1);
  // Without extra seconds the hold lasts 5.18 + 0.25 = 5.43 seconds. Steps without a giant or a
  // held state don't count. _ticks is never reset, so a later start doesn't wait for the full time
  // again.
  if (++_ticks < core::SecondsToTicks(seconds, _contexts.time.FixedStep)) return;
  for (GameStateEntity& state : _held) {
    state.isStartWithoutRally(false);
    state.isDelayedStartRally(true);
  }
}

void RegisterGiantSystems(SystemRegistry& registry) {
  static const FeatureOrder features[] = {{"BossModeGiantSimulationSystems",
                                           "Boss Mode Giant Simulation Systems",
                                           {"BossModeGiantTargetSystem", "BossModeGiantDebuffSystem"}}};
  RegisterFeatures(registry, features);
  AddSystem<BossModeGiantTargetSystem>(registry);
  AddSystem<BossModeGiantWinnerSystem>(registry);
  AddSystem<BossModeGiantDebuffSystem>(registry);
  AddSystem<BossModeServeHoldSystem>(registry);
}

}  // namespace match
