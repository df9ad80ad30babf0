#include "match/rules/input/saved_stroke_systems.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/saved_stroke_input_component.h"
#include "match/model/components/stroke_info_component.h"
#include "match/model/components/swipe_component.h"
#include "match/model/components/swiped_stroke.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/swipe_buffer.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/strokes/stroke_util.h"

namespace match {

using G = GameMatcher;

namespace {
// By where the player runs.
bool IsFakeBackhand(const GameEntity& player) {
  if (!player.hasMovement()) return false;
  const MovementComponent& run = player.movement();
  const core::Vector3 from = run.ParametricInitialPosition;
  return core::Sign(from.z) * (run.TargetPosition.x - from.x) > 0;
}
}  // namespace

SavedStrokeInputCleanupSystem::SavedStrokeInputCleanupSystem(Contexts& contexts)
    : _contexts(contexts),
      _aiming(contexts.game.GetGroup(G::AllOf(G::Player, G::Aim))),
      _idle(contexts.game.GetGroup(G::Player.NoneOf(G::Serving, G::Receiver))) {}

void SavedStrokeInputCleanupSystem::Execute() {
  for (const GameEntity& player : _aiming) DestroySavedStrokeInputs(player.player().Id);
  for (const GameEntity& player : _idle) DestroySavedStrokeInputs(player.player().Id);
}

void SavedStrokeInputCleanupSystem::DestroySavedStrokeInputs(int32_t playerId) const {
  for (GameEntity& stroke : _contexts.game.GetEntitiesWithSavedStrokeInput(playerId)) stroke.Destroy();
}

CreateSavedStrokeInputSystem::CreateSavedStrokeInputSystem(Contexts& contexts,
                                                           std::shared_ptr<const GameplayConfig> config)
    : _contexts(contexts),
      _config(std::move(config)),
      _strokers(contexts.game.GetGroup(
          G::AllOf(G::Clock, G::Player, G::StrokeInfo, G::StrokeContact).NoneOf(G::Stroker))),
      _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::BallScore))),
      _fakeable(contexts.game.GetGroup(
          G::AllOf(G::Clock, G::Player, G::LocalPlayer, G::GaussianDistribution, G::RandomPolarInputType)
              .NoneOf(G::Server, G::Aim))),
      _swipes(contexts.game.GetGroup(G::Swipe)),
      _outOfTime(contexts.game.GetGroup(G::StrokeInputTimeout)),
      _touchEnded(contexts.input.GetGroup(InputMatcher::TouchEnded)) {}

void CreateSavedStrokeInputSystem::Execute() {
  if (!_touchEnded.IsEmpty())
    for (const GameEntity& swipe : _swipes)
      AddFakeStrokeAnimation(_config->SwipeTimeParameters.GetSpeedNormalizedWithTimeSwiping(
          swipe.swipe().Buffer->GetSwipeTime()));
  if (_touchEnded.IsEmpty() && _outOfTime.IsEmpty()) return;
  for (const GameEntity& ball : _balls)
    for (const GameEntity& stroker : _strokers) Save(stroker, ball);
}

void CreateSavedStrokeInputSystem::Save(const GameEntity& stroker, const GameEntity& ball) const {
  const StrokeInfoComponent& stroke = stroker.strokeInfo();
  _contexts.game.CreateEntity().AddSavedStrokeInput(
      stroker.player().Id, {.BallId = ball.ball().Id,
                            .InitialVelocity = stroke.StrokeVelocity,
                            .TargetPosition = stroke.TargetPosition,
                            .SwipeNormalizedSpeed = stroke.NormalizedSpeed,
                            .SwipeDirection = stroke.AimDirection.Normalized(),
                            .SwipeLength = stroke.SwipeLength,
                            .SwipeSpeed = stroke.SwipeSpeed,
                            .TimeToLand = stroke.TimeToLand,
                            .TimeToLandWithoutPowerDump = stroke.TimeToLandWithoutPowerDump,
                            .MinTimeToLand = stroke.MinTimeToLand});
}

void CreateSavedStrokeInputSystem::AddFakeStrokeAnimation(float normalizedSpeed) const {
  using enum StrokeType;
  for (const GameEntity& player : _fakeable) {
    const int32_t id = player.player().Id;
    if (!_contexts.game.GetEntitiesWithFakeStrokeAnimation(id).IsEmpty()) continue;
    const StrokeType side = IsFakeBackhand(player) ? Backhand : Forehand;
    _contexts.game.CreateEntity().AddFakeStrokeAnimation(
        id, StrokeUtil::AddStrokeTypeStrenght(side | Ground | Optimal, normalizedSpeed), player.clock().Tick);
  }
}

}  // namespace match
