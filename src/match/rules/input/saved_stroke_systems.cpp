/*
 * Turns a finished swipe into a saved stroke entity, and removes such entities once they no longer
 * apply. A stroke is saved when a touch ends or a stroke input timeout is present, with its
 * numbers taken from the player's StrokeInfo at that moment, so that component must be complete by
 * then. Cleanup finds the saved strokes by player id. The end of a touch can also start a fake
 * swing for a local player who isn't aiming.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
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
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using G = GameMatcher;
// Returns whether a swing that is only shown, because it isn't the player's turn, is a backhand: it is if the
// player runs to the left.
bool IsFakeBackhand(const GameEntity& player) {
  // Without a movement there is no direction to judge by, and the swing is shown as a forehand.
  if (!player.hasMovement()) return false;
  const MovementComponent& run = player.movement();
  const core::Vector3 from = run.ParametricInitialPosition;
  // The sign of z mirrors left and right for the two ends of the court. From x 1, z -10 to x -2
  // gives -1 * -3 = 3, a backhand; the same run from z 10 gives -3, a forehand. A run with no
  // change in x is a forehand too.
  return core::Sign(from.z) * (run.TargetPosition.x - from.x) > 0;
}

// Discards a saved stroke when the player aims again, or when it is no longer their turn.
class SavedStrokeInputCleanupSystem : public ecs::IExecuteSystem {
 public:
  explicit SavedStrokeInputCleanupSystem(Contexts& contexts)
      : _contexts(contexts),
        _aiming(contexts.game.GetGroup(G::AllOf(G::Player, G::Aim))),
        _idle(contexts.game.GetGroup(G::Player.NoneOf(G::Serving, G::Receiver))) {}

  void Execute() override {
    for (const GameEntity& player : _aiming) DestroySavedStrokeInputs(player.player().Id);
    // Players who are neither serving nor receiving lose their saved strokes on each run, so none
    // is left over from an earlier turn.
    for (const GameEntity& player : _idle) DestroySavedStrokeInputs(player.player().Id);
  }

 private:
  void DestroySavedStrokeInputs(int32_t playerId) const {
    for (GameEntity& stroke : _contexts.game.GetEntitiesWithSavedStrokeInput(playerId)) stroke.Destroy();
  }

  Contexts& _contexts;
  const ecs::Group<GameEntity> _aiming, _idle;
};

// Keeps the finished stroke until its tick comes. A swipe out of turn only plays the animation.
class CreateSavedStrokeInputSystem : public ecs::IExecuteSystem {
 public:
  // The filters keep the two uses of a swipe apart: `_strokers` need a StrokeInfo and a
  // StrokeContact, while `_fakeable` leaves out the server and anyone who has an Aim.
  CreateSavedStrokeInputSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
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

  void Execute() override {
    // Only a real end of touch starts the fake swing; a timeout alone doesn't. The swing's
    // strength comes from how long the swipe took.
    if (!_touchEnded.IsEmpty())
      for (const GameEntity& swipe : _swipes)
        AddFakeStrokeAnimation(_config->SwipeTimeParameters.GetSpeedNormalizedWithTimeSwiping(
            swipe.swipe().Buffer->GetSwipeTime()));
    // Either signal is enough. Neither is tied to one player here, so each matching stroker gets a
    // saved stroke for each scored ball.
    if (_touchEnded.IsEmpty() && _outOfTime.IsEmpty()) return;
    for (const GameEntity& ball : _balls)
      for (const GameEntity& stroker : _strokers) Save(stroker, ball);
  }

 private:
  void AddFakeStrokeAnimation(float normalizedSpeed) const {
    using enum StrokeType;
    for (const GameEntity& player : _fakeable) {
      const int32_t id = player.player().Id;
      // A player has one fake swing at a time: further swipes are ignored while its entity exists.
      if (!_contexts.game.GetEntitiesWithFakeStrokeAnimation(id).IsEmpty()) continue;
      const StrokeType side = IsFakeBackhand(player) ? Backhand : Forehand;
      // The shown stroke is the chosen side combined with Ground and Optimal, then adjusted for
      // the swipe's speed. The player's own clock supplies the tick.
      _contexts.game.CreateEntity().AddFakeStrokeAnimation(
          id, StrokeUtil::AddStrokeTypeStrenght(side | Ground | Optimal, normalizedSpeed),
          player.clock().Tick);
    }
  }

  void Save(const GameEntity& stroker, const GameEntity& ball) const {
    const StrokeInfoComponent& stroke = stroker.strokeInfo();
    // StrokeVelocity is stored as the initial velocity, so any change to it has to be made before
    // this. The direction is normalized because the swipe's length is stored in a field of its
    // own.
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

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<GameEntity> _strokers, _balls, _fakeable, _swipes, _outOfTime;
  const ecs::Group<InputEntity> _touchEnded;
};

}  // namespace

void RegisterSavedStrokeSystems(SystemRegistry& registry) {
  AddSystems<SavedStrokeInputCleanupSystem, CreateSavedStrokeInputSystem>(registry);
}

}  // namespace match
