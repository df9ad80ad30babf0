#include "match/simulation/ball/ball_throw_state_create_system.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/throw_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/strokes/character_util.h"
#include "match/simulation/strokes/stroke_util.h"
#include "match/simulation/trajectory/ball_trajectory_util.h"

namespace match {

namespace {
constexpr float kThrowTime = 0.8f;  // from the hands to the racket
constexpr core::Vector3 kThrowRestitution{0.7f, 0.9f, 0.7f};
}  // namespace

BallThrowStateCreateSystem::BallThrowStateCreateSystem(Contexts& contexts,
                                                       std::shared_ptr<const GameplayConfig> config)
    : _contexts(contexts),
      _config(std::move(config)),
      _throwInputs(contexts.input.GetGroup(InputMatcher::ThrowInput)),
      _balls(contexts.game.GetGroup(GameMatcher::Ball)) {}

void BallThrowStateCreateSystem::Execute() {
  for (InputEntity& input : _throwInputs) {
    GameEntity& ball = _balls.Single();
    if (ball.hasFlightState()) continue;  // a client may ask twice
    const ThrowInputComponent& order = input.throwInput();
    Throw(ball, _contexts.game.GetEntitiesWithPlayer(order.OwnerId).Single(), order.SimulationTick);
  }
}

void BallThrowStateCreateSystem::Throw(GameEntity& ball, const GameEntity& thrower, int32_t tick) const {
  const int32_t throwerId = thrower.player().Id;
  const core::Vector3 position = thrower.position().Position;
  const GameplayAttributes& attributes = *thrower.gameplayAttributes().CharacterAttributes;
  const bool underarm = thrower.isUnderarmServeAnimation();
  const core::Vector3 hands = BallTrajectoryUtil::BallPositionOnPlayerHands(position, attributes.Height());
  const core::Vector3 contact =
      BallTrajectoryUtil::GetThrowStrokeContactPoint(position, attributes.Height(), underarm);
  const core::Vector3 reachCenter = CharacterUtil::CharacterReachCenter(attributes, position);
  const StrokeType strokeType =
      StrokeUtil::AddDefaultStrokeTypeStrenght(StrokeUtil::GetStrokeContactStrokeType(
          attributes.LeftHanded(), true, underarm, false, attributes.Reach(), reachCenter, contact, {}));
  const int32_t ticks = core::SecondsToTicks(kThrowTime, _contexts.time.FixedStep);

  ball.AddOwner(throwerId);
  ball.ReplaceClock(tick);
  ball.AddServing(tick);
  ball.AddStrokeContact(ticks, tick + ticks, contact, strokeType,
                        {.StrokeDistance = core::Distance(reachCenter, contact),
                         .BallHeight = contact.y,
                         .BallRelativeHeight = contact.y / attributes.Height(),
                         .Accuracy = 1},
                        false);
  ball.AddExpectedReceiver(throwerId);  // who strikes it next
  ball.isValidTrajectory(false);
  ball.isLandInbounds(false);
  ball.isInGame(true);
  ball.isCloseToLine(false);

  const GameplayParameters& parameters = _config->Parameters;
  const float radius = ball.ball().RadiusInFlight;
  ball.ball().ParametricTime = 0;
  ball.AddFlightState(
      hands,
      BallTrajectoryUtil::GetThrowInitialVelocity(contact.y - hands.y, kThrowTime, *_config->WorldConstants),
      kThrowRestitution, _config->WorldConstants, 1, radius, 0, {}, StrokeType::None, {radius, 1},
      {parameters.LetRestitution(), parameters.LetFriction()});
}

}  // namespace match
