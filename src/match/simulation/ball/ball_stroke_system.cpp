/*
 * Answers a stroke collision by giving the ball a new flight and recording how that flight will
 * end. Execute finds the ball, the striker and the game state; Strike computes the flight from the
 * striker's planned velocity and the ball's contact, replaces the old flight, then sets the flags
 * for validity, landing, let and service. The flight must be in place before it is judged, because
 * the checks read it from the ball. The contact is used up on the way, so a later stroke needs a
 * new one.
 */
#include "match/simulation/ball/ball_stroke_system.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/character_critical_buff_component.h"
#include "match/model/components/character_spin_buff_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/court_terrain_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/power_buff_component.h"
#include "match/model/components/rect_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/stroke_collision_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/ball/ball_trajectory_helper.h"
#include "match/simulation/ball/stroke_trajectory_factory.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/config/official_review.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/strokes/stroke_util.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

using core::Vector3;

BallStrokeSystem::BallStrokeSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
    : OccasionalSystem(contexts.game.GetGroup(GameMatcher::StrokeCollision)),
      _contexts(contexts),
      _config(std::move(config)),
      _collisions(contexts.game.GetGroup(GameMatcher::StrokeCollision)),
      _gameStates(contexts.gameState.GetGroup(
          GameStateMatcher::AllOf(GameStateMatcher::Rules, GameStateMatcher::CourtTerrain))) {}

void BallStrokeSystem::Execute() {
  for (const GameEntity& entity : _collisions)
    for (const GameStateEntity& gameState : _gameStates) {
      const StrokeCollisionComponent& collision = entity.strokeCollision();
      // Single expects exactly one match, so ball and player ids must be unique and both entities
      // must still exist.
      Strike(_contexts.game.GetEntitiesWithBall(collision.BallId).Single(),
             _contexts.game.GetEntitiesWithPlayer(collision.PlayerId).Single(), gameState);
    }
}

void BallStrokeSystem::Strike(GameEntity& ball, GameEntity& striker, const GameStateEntity& gameState) const {
  const StrokingComponent& stroking = striker.stroking();
  // A copy, because the component is removed from the ball further down.
  const StrokeContactComponent contact = ball.strokeContact();
  const ITrajectoryMath& math = *_config->TrajectoryMath;
  const RudaraCourtProperties& court = gameState.rules().Rules->CourtProperties();

  const float netX = math.GetXAxisIntersectionX(stroking.InitialVelocity.Normalized(), contact.StrokePoint);
  // A velocity, not a position: its y, the vertical speed at landing, picks the terrain's
  // restitution.
  const Vector3 landing =
      math.WorldSpaceVelocityAtTime(*_config->WorldConstants, stroking.InitialVelocity, stroking.TimeToLand);
  const Vector3 restitution = StrokeTrajectoryFactory::ConsumePendingForStroke(
      striker, gameState.courtTerrain().Properties->GetRestitution(landing.y));
  const float power =
      GetBallPower(stroking.StrokeType, *striker.gameplayAttributes().CharacterAttributes, striker);
  const float radius = ball.ball().RadiusInFlight;

  ball.ReplaceFlightState(contact.StrokePoint, stroking.InitialVelocity, restitution, _config->WorldConstants,
                          power, radius, court.GetNetHeight(netX), court.GetVisibleNetBounds(),
                          contact.StrokeType, {radius, 1},
                          {_config->Parameters.LetRestitution(), _config->Parameters.LetFriction()});
  ball.ball().ParametricTime = 0;
  const int32_t strikerId = striker.player().Id;
  ball.ReplaceOwner(strikerId);
  // From here the ball's clock carries on from the striker's tick.
  ball.ReplaceClock(striker.clock().Tick);
  // Takes the ball out of BallStrokeCreateCollisionSystem's group until another contact is
  // planned.
  ball.RemoveStrokeContact();
  ball.RemoveExpectedReceiver();

  const NewRudaraBallTrajectory& trajectory = ball.flightState().Trajectory();
  // The area is looked up by the striker's id, so a striker needs exactly one.
  const core::Rect& inbounds =
      _contexts.gameState.GetEntitiesWithInboundsArea(strikerId).Single().rect().Value;
  const auto [valid, landsInside] = BallTrajectoryHelper::EvaluateBallTrajectory(inbounds, ball);
  ball.isValidTrajectory(valid);
  ball.isLandInbounds(landsInside);
  ball.isLet(trajectory.IsLet());
  ball.isService(striker.hasServer());
  const auto [position, velocity] = trajectory.PositionAndVelocityAtBounce(1);
  // Uses the same ellipse of the first bounce as the inbounds test, so both judge the same mark.
  ball.isCloseToLine(official_review::CloseToLine(
      official_review::BallEllipse::FromBounce(position, velocity), inbounds, 0.03f));
  // Ends the toss that BallThrowStateCreateSystem began.
  ball.isThrow(false);
}

float BallStrokeSystem::GetBallPower(StrokeType strokeType, const GameplayAttributes& attributes,
                                     const GameEntity& player) {
  float multiplier = player.hasPowerBuff() ? player.powerBuff().Value : 1;
  // At exactly 1 both branches give the same result, so a missing power buff is neutral.
  const auto add = [&](float buff) { multiplier = multiplier > 1 ? multiplier + buff - 1 : buff; };
  if (player.hasCharacterCriticalBuff()) add(player.characterCriticalBuff().Value);
  if (player.hasCharacterSpinBuff()) add(player.characterSpinBuff().CriticalMultiplier);
  return StrokeUtil::GetRallyPower(strokeType, attributes) * multiplier;
}

void RegisterBallStrokeSystem(SystemRegistry& registry) {
  AddSystem<BallStrokeSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallStrokeSystem>(build.Contexts, build.Config);
  });
}

}  // namespace match
