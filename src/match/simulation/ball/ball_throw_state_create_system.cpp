/*
 * Starts a serve from a throw input. Execute picks the ball if it isn't flying yet, and Throw
 * plans the serving contact, gives the ball its owner, clock and flags, and last computes a toss
 * from the thrower's hands to the planned height. The contact has to be planned first because the
 * toss velocity depends on its stroke point. From then on BallParametricMovementSystem carries the
 * toss, and BallStrokeCreateCollisionSystem waits for the stroke.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/throw_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/players/serve_contact.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/ball_trajectory_util.h"

namespace match {

namespace {

// The same values as in LaunchBall; strokes start from the court terrain's restitution instead.
constexpr core::Vector3 kThrowRestitution{0.7f, 0.9f, 0.7f};

// Tosses the ball for a serve, and plans the stroke that meets it.
class BallThrowStateCreateSystem : public ecs::OccasionalSystem {
 public:
  BallThrowStateCreateSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : OccasionalSystem(contexts.input.GetGroup(InputMatcher::ThrowInput)),
        _contexts(contexts),
        _config(std::move(config)),
        _throwInputs(contexts.input.GetGroup(InputMatcher::ThrowInput)),
        _balls(contexts.game.GetGroup(GameMatcher::Ball)) {}

  void Execute() override {
    for (InputEntity& input : _throwInputs) {
      GameEntity& ball = _balls.Single();
      // Throw ends by adding a flight state, so a second input in the same pass is skipped as
      // well. This also keeps the Add calls in Throw from running on a ball already tossed.
      if (ball.hasFlightState()) continue;  // a client may send the throw twice
      const ThrowInputComponent& order = input.throwInput();
      Throw(ball, _contexts.game.GetEntitiesWithPlayer(order.OwnerId).Single(), order.SimulationTick);
    }
  }

 private:
  void Throw(GameEntity& ball, const GameEntity& thrower, int32_t tick) const {
    const int32_t throwerId = thrower.player().Id;
    // Planned from the input's tick, which also becomes the ball's clock, so plan and ball count
    // from the same start.
    const StrokeContactComponent contact = PlanServeContact(thrower, tick, _contexts.time.FixedStep);
    ball.AddOwner(throwerId);
    ball.ReplaceClock(tick);
    ball.AddServing(tick);
    ball.AddStrokeContact(contact.TicksFromInitialPosition, contact.StrokeTick, contact.StrokePoint,
                          contact.StrokeType, contact.ScoreVariables, contact.LongCatch);
    ball.AddExpectedReceiver(throwerId);  // who strikes it next
    // Both stay false until BallStrokeSystem judges the actual stroke.
    ball.isValidTrajectory(false);
    ball.isLandInbounds(false);
    ball.isInGame(true);
    ball.isThrow(true);  // so that the toss isn't taken for a stroke that landed out
    ball.isCloseToLine(false);

    const core::Vector3 hands = BallTrajectoryUtil::BallPositionOnPlayerHands(
        thrower.position().Position, thrower.gameplayAttributes().CharacterAttributes->Height());
    // Hands at 1.2 and a stroke point at 2.7 make a height of 1.5, to be reached after
    // kServeThrowTime.
    const core::Vector3 velocity = BallTrajectoryUtil::GetThrowInitialVelocity(
        contact.StrokePoint.y - hands.y, kServeThrowTime, *_config->WorldConstants);
    const float radius = ball.ball().RadiusInFlight;
    ball.ball().ParametricTime = 0;
    // Power 1 keeps the toss at its natural pace; at 1.5 it would reach the stroke point in two
    // thirds of the time.
    ball.AddFlightState(hands, velocity, kThrowRestitution, _config->WorldConstants, 1, radius, 0, {},
                        StrokeType::None, {radius, 1},
                        {_config->Parameters.LetRestitution(), _config->Parameters.LetFriction()});
  }

  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<InputEntity> _throwInputs;
  const ecs::Group<GameEntity> _balls;
};

}  // namespace

void RegisterBallThrowStateCreateSystem(SystemRegistry& registry) {
  AddSystem<BallThrowStateCreateSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallThrowStateCreateSystem>(build.Contexts, build.Config);
  });
}

}  // namespace match
