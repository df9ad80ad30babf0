/*
 * Advances flying balls through their trajectories, one fixed step at a time. Only the time
 * parameter and the power change here; the path stays as the stroke, toss or launch built it.
 * Execute takes the power out of the flight state, lets Advance update it and writes it back.
 */
#include "match/simulation/ball/ball_parametric_movement_system.h"

#include "match/model/components/ball_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

BallParametricMovementSystem::BallParametricMovementSystem(Contexts& contexts)
    : _contexts(contexts),
      _balls(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::Clock,
                                                       GameMatcher::Clockable, GameMatcher::FlightState))) {}

void BallParametricMovementSystem::Execute() {
  for (GameEntity& ball : _balls) {
    FlightStateComponent& flight = ball.flightState();
    float power = flight.BallPower();
    Advance(flight.Trajectory(), _contexts.ScaledFixedStep(), ball.ball().ParametricTime, power);
    flight.SetBallPower(power);
  }
}

void BallParametricMovementSystem::Advance(const NewRudaraBallTrajectory& trajectory, float scaledFixedStep,
                                           float& parametricTime, float& ballPower) {
  // With power 1.5 and a step of 0.02 the ball gains 0.03 of flight time.
  parametricTime += ballPower * scaledFixedStep;
  // Tested at the new time, so the step that reaches the net still uses the old power and the next
  // one uses 1.
  if (!trajectory.CrossNet() && trajectory.CrossedNetAtTime(parametricTime)) ballPower = 1;
}

void RegisterBallParametricMovementSystem(SystemRegistry& registry) {
  AddSystem<BallParametricMovementSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<BallParametricMovementSystem>(build.Contexts);
  });
}

}  // namespace match
