#include "match/rules/flow/flight_timeout_systems.h"

#include "engine/core/numbers.h"
#include "match/model/components/ball_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/flight_timeout_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/receive_position_timeout_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/simulation/config/gameplay_parameters.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "match/simulation/server/approved_inputs.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

namespace {

using G = GameMatcher;
using I = InputMatcher;
using T = TimeoutMatcher;

ecs::Group<GameEntity> BallsInGame(Contexts& contexts) {
  return contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::InGame));
}

TimeoutEntity& CreateFlightTimeout(Contexts& contexts, int32_t ballId, int32_t ticks) {
  TimeoutEntity& timeout = contexts.timeout.CreateEntity();
  timeout.AddFlightTimeout(ballId, ticks);
  timeout.AddFixedTimer(ticks);
  timeout.isDestroyWhenExpired(true);
  return timeout;
}

void CopyFlight(TimeoutEntity& timeout, const GameEntity& ball) {
  using From = GameComponentsLookup;
  using To = TimeoutComponentsLookup;
  timeout.CopyComponent(To::FlightState, ball, From::FlightState);
  timeout.AddOwner(ball.owner().Id);
}
void CopyStrokeContact(TimeoutEntity& timeout, const GameEntity& ball) {
  timeout.CopyComponent(TimeoutComponentsLookup::StrokeContact, ball, GameComponentsLookup::StrokeContact);
}

// Seconds of match time from the flight's start.
float TimeTillOutOfGame(Contexts& contexts, const FlightStateComponent& flight) {
  return flight.Trajectory().TimeTillBallOutOfGame() / flight.BallPower() / contexts.game.timeScale().Factor;
}

}  // namespace

ThrowFlightTimeoutCreateSystem::ThrowFlightTimeoutCreateSystem(
    Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig)
    : _contexts(contexts),
      _remoteConfig(std::move(remoteConfig)),
      _throws(ApprovedInputs(contexts, I::PreThrowInput)),
      _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::StrokeContact))) {}

void ThrowFlightTimeoutCreateSystem::Execute() {
  if (_throws.IsEmpty()) return;
  const int32_t tolerance =
      core::SecondsToTicks(_remoteConfig->GeneralLatencyTolerance, _contexts.time.FixedStep);
  for (const GameEntity& ball : _balls) {
    const int32_t ticks = ball.strokeContact().TicksFromInitialPosition + tolerance;
    TimeoutEntity& timeout = CreateFlightTimeout(_contexts, ball.ball().Id, ticks);
    CopyFlight(timeout, ball);
    CopyStrokeContact(timeout, ball);
    timeout.isStrokable(true);
    timeout.isThrow(ball.isThrow());
    timeout.isInGame(ball.isInGame());
  }
}

StrokeFlightTimeoutCreateSystem::StrokeFlightTimeoutCreateSystem(Contexts& contexts)
    : _contexts(contexts),
      _strokes(contexts.timeout.GetGroup(T::AllOf(T::StrokeDelay, T::Expired))),
      _receivePositionTimeouts(contexts.timeout.GetGroup(T::AllOf(T::FixedTimer, T::ReceivePositionTimeout))),
      _balls(BallsInGame(contexts)) {}

void StrokeFlightTimeoutCreateSystem::Execute() {
  if (_strokes.IsEmpty()) return;
  for (const TimeoutEntity& receive : _receivePositionTimeouts) {
    for (const GameEntity& ball : _balls) {
      // A receive position that is decided at the last moment must still find the flight's timer.
      const int32_t least = receive.receivePositionTimeout().TicksDuration + 2;
      const float time = TimeTillOutOfGame(_contexts, ball.flightState());
      const int32_t ticks = std::max(core::SecondsToTicks(time, _contexts.time.FixedStep), least);
      TimeoutEntity& timeout = CreateFlightTimeout(_contexts, ball.ball().Id, ticks);
      CopyFlight(timeout, ball);
      timeout.isLandInbounds(ball.isLandInbounds());
      timeout.isValidTrajectory(ball.isLandInbounds());
      timeout.isService(ball.isService());
      timeout.isInGame(ball.isInGame());
    }
  }
}

FlightTimeoutUpdateSystem::FlightTimeoutUpdateSystem(Contexts& contexts,
                                                     std::shared_ptr<const GameplayRemoteConfig> remoteConfig)
    : _contexts(contexts),
      _remoteConfig(std::move(remoteConfig)),
      _receives(ApprovedInputs(contexts, I::PreReceiveBallInput)),
      _timeouts(contexts.timeout.GetGroup(T::AllOf(T::FixedTimer, T::FlightTimeout).NoneOf(T::Paused))) {}

void FlightTimeoutUpdateSystem::Execute() {
  if (_receives.IsEmpty()) return;
  for (TimeoutEntity& timeout : _timeouts)
    Update(timeout, _contexts.game.GetEntitiesWithBall(timeout.flightTimeout().BallId).Single());
}

void FlightTimeoutUpdateSystem::Update(TimeoutEntity& timeout, const GameEntity& ball) const {
  if (!ball.hasStrokeContact()) {
    timeout.isDecisive(true);
    return;
  }
  const float step = _contexts.time.FixedStep;
  const float tolerance = _remoteConfig->GeneralLatencyTolerance +
                          GameplayParameters::StrokeToleranceForEntity(ball, *_remoteConfig, step);
  const int32_t elapsed = timeout.flightTimeout().TicksDuration - timeout.fixedTimer().Ticks;
  const int32_t untilContact = ball.strokeContact().TicksFromInitialPosition - elapsed;
  const int32_t ticks = std::max(untilContact + core::SecondsToTicks(tolerance, step), 0);
  timeout.ReplaceFixedTimer(ticks);
  timeout.ReplaceFlightTimeout(timeout.flightTimeout().BallId, elapsed + ticks);
  CopyStrokeContact(timeout, ball);
  timeout.isStrokable(true);
  timeout.isDecisive(!ball.isInGame());
}

FlightTimeoutUpdateOnStrokeMissSystem::FlightTimeoutUpdateOnStrokeMissSystem(Contexts& contexts)
    : _noStrokes(ApprovedInputs(contexts, I::PreNoStrokeInput)),
      _timeouts(contexts.timeout.GetGroup(
          T::AllOf(T::FixedTimer, T::FlightTimeout, T::Strokable).NoneOf(T::Paused))) {}

void FlightTimeoutUpdateOnStrokeMissSystem::Execute() {
  if (_noStrokes.IsEmpty()) return;
  for (TimeoutEntity& timeout : _timeouts) {
    timeout.ReplaceFixedTimer(0);
    timeout.isExpired(true);
  }
}

StrokeFlightTimeoutCancelSystem::StrokeFlightTimeoutCancelSystem(Contexts& contexts)
    : _strokes(ApprovedInputs(contexts, I::PreStrokeInput)),
      _balls(BallsInGame(contexts)),
      _timeouts(contexts.timeout.GetGroup(T::FlightTimeout.NoneOf(T::Decisive))) {}

void StrokeFlightTimeoutCancelSystem::Execute() {
  if (_strokes.IsEmpty() || _balls.IsEmpty()) return;
  for (TimeoutEntity& timeout : _timeouts) timeout.Destroy();
}

FlightTimeoutResetSystem::FlightTimeoutResetSystem(Contexts& contexts)
    : _service(contexts.gameState.GetGroup(
          GameStateMatcher::AnyOf(GameStateMatcher::StartRally, GameStateMatcher::RetryServe))),
      _timeouts(
          contexts.timeout.GetGroup(T::AnyOf(T::FlightTimeout, T::ReceivePositionTimeout, T::StrokeDelay))) {}

void FlightTimeoutResetSystem::Execute() {
  if (_service.IsEmpty()) return;
  for (TimeoutEntity& timeout : _timeouts) timeout.Destroy();
}

StrokeTimeoutSystem::StrokeTimeoutSystem(Contexts& contexts)
    : _contexts(contexts),
      _timeouts(contexts.timeout.GetGroup(T::AllOf(T::FlightTimeout, T::FlightState, T::Strokable, T::Expired,
                                                   T::StrokeContact, T::Owner))) {}

void StrokeTimeoutSystem::Execute() {
  using C = TimeoutComponentsLookup;
  for (const TimeoutEntity& old : _timeouts) {
    TimeoutEntity& timeout =
        CreateFlightTimeout(_contexts, old.flightTimeout().BallId, GetFlightTimeoutDuration(old));
    for (const uint32_t component : {C::FlightState, C::Owner, C::StrokeContact})
      timeout.CopyComponent(component, old, component);
    timeout.isLandInbounds(old.isLandInbounds());
    timeout.isValidTrajectory(old.isLandInbounds());
    timeout.isThrow(old.isThrow());
    timeout.isInGame(old.isInGame());
    timeout.isService(old.isService());
    timeout.isDecisive(true);
  }
}

// From the planned contact until the ball has left the game.
int32_t StrokeTimeoutSystem::GetFlightTimeoutDuration(const TimeoutEntity& timeout) const {
  const float step = _contexts.time.FixedStep;
  const float untilContact = step * static_cast<float>(timeout.strokeContact().TicksFromInitialPosition);
  return core::SecondsToTicks(TimeTillOutOfGame(_contexts, timeout.flightState()) - untilContact, step);
}

}  // namespace match
