/*
 * Runs the countdowns that let the server end a rally when a player's input doesn't come. Approved
 * inputs and expired stroke delays create, retarget, expire or destroy timer entities, each
 * holding its own copy of the flight. A Strokable timer that expires is replaced by a Decisive
 * one, whose expiry the flight outcome rules read. The systems share no fields and work together
 * only through these entities and their flags. Durations are in ticks, and FlightTimeout's total
 * minus FixedTimer's remainder gives the ticks elapsed since the flight began.
 */
#include "engine/core/numbers.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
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
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

// The server never waits for a player forever: each flight has its own timer with copies of the ball's state.
//
// At first the timer expires when the ball leaves the game. Once the receiver's contact is planned, the timer
// is Strokable and expires when it is too late for the stroke. A stroke destroys it; the next flight gets its
// own. Without a stroke, a Decisive timer runs until the ball is out of the game, then decides the point.
namespace match {

namespace {

using G = GameMatcher;
using I = InputMatcher;
using T = TimeoutMatcher;

// Balls without a FlightState are left out, so callers can read the flight without a check.
ecs::Group<GameEntity> BallsInGame(Contexts& contexts) {
  return contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::InGame));
}

// The same number goes into both components: FixedTimer holds what is left, FlightTimeout the
// whole duration, and FlightTimeoutUpdateSystem needs both to tell how far the flight has come.
// The entity is removed after expiry, so whatever must outlast it has to be copied to another one.
TimeoutEntity& CreateFlightTimeout(Contexts& contexts, int32_t ballId, int32_t ticks) {
  TimeoutEntity& timeout = contexts.timeout.CreateEntity();
  timeout.AddFlightTimeout(ballId, ticks);
  timeout.AddFixedTimer(ticks);
  timeout.isDestroyWhenExpired(true);
  return timeout;
}

// The timer needs its own copy because the ball's components change with the next stroke, while
// the timer must still judge the old flight and its owner.
void CopyFlight(TimeoutEntity& timeout, const GameEntity& ball) {
  using From = GameComponentsLookup;
  using To = TimeoutComponentsLookup;
  timeout.CopyComponent(To::FlightState, ball, From::FlightState);
  timeout.AddOwner(ball.owner().Id);
}
void CopyStrokeContact(TimeoutEntity& timeout, const GameEntity& ball) {
  timeout.CopyComponent(TimeoutComponentsLookup::StrokeContact, ball, GameComponentsLookup::StrokeContact);
}

// In unscaled seconds from the flight's start.
float TimeTillOutOfGame(Contexts& contexts, const FlightStateComponent& flight) {
  // Power and time scale both shorten the flight: a trajectory time of 3 at power 1.5 and factor
  // 0.5 gives 3 / 1.5 / 0.5 = 4 seconds. Neither may be zero.
  return flight.Trajectory().TimeTillBallOutOfGame() / flight.BallPower() / contexts.game.timeScale().Factor;
}

// Creates the timer of a toss, which expires when the serving player's stroke is overdue.
class ThrowFlightTimeoutCreateSystem : public ecs::IExecuteSystem {
 public:
  ThrowFlightTimeoutCreateSystem(Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig)
      : _contexts(contexts),
        _remoteConfig(std::move(remoteConfig)),
        _throws(ApprovedInputs(contexts, I::PreThrowInput)),
        _balls(contexts.game.GetGroup(G::AllOf(G::Ball, G::FlightState, G::StrokeContact))) {}

  void Execute() override {
    if (_throws.IsEmpty()) return;
    const int32_t tolerance =
        core::SecondsToTicks(_remoteConfig->GeneralLatencyTolerance, _contexts.time.FixedStep);
    for (const GameEntity& ball : _balls) {
      // A contact planned 40 ticks after the toss with a tolerance of 6 ticks gives 46 ticks, so a
      // stroke that arrives a little late still counts.
      const int32_t ticks = ball.strokeContact().TicksFromInitialPosition + tolerance;
      TimeoutEntity& timeout = CreateFlightTimeout(_contexts, ball.ball().Id, ticks);
      CopyFlight(timeout, ball);
      CopyStrokeContact(timeout, ball);
      // A toss has its planned contact from the start, so its timer is Strokable at once and needs
      // no update first.
      timeout.isStrokable(true);
      // Throw keeps this timer, and the one that StrokeTimeoutSystem makes from it, out of the
      // deciding flights.
      timeout.isThrow(ball.isThrow());
      timeout.isInGame(ball.isInGame());
    }
  }

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<InputEntity> _throws;
  const ecs::Group<GameEntity> _balls;
};

// Creates the timer of a flight that a stroke begins.
class StrokeFlightTimeoutCreateSystem : public ecs::IExecuteSystem {
 public:
  // Waits for an expired StrokeDelay, not for the stroke input itself. It also needs a running
  // ReceivePositionTimeout: without one the loop makes no flight timer.
  explicit StrokeFlightTimeoutCreateSystem(Contexts& contexts)
      : _contexts(contexts),
        _strokes(contexts.timeout.GetGroup(T::AllOf(T::StrokeDelay, T::Expired))),
        _receivePositionTimeouts(
            contexts.timeout.GetGroup(T::AllOf(T::FixedTimer, T::ReceivePositionTimeout))),
        _balls(BallsInGame(contexts)) {}

  void Execute() override {
    if (_strokes.IsEmpty()) return;
    for (const TimeoutEntity& receive : _receivePositionTimeouts) {
      for (const GameEntity& ball : _balls) {
        // A receive position that is decided at the last moment must still find the flight's timer.
        const int32_t least = receive.receivePositionTimeout().TicksDuration + 2;
        const float time = TimeTillOutOfGame(_contexts, ball.flightState());
        // If the receive position has 30 ticks and the ball is out of the game after 20, the timer
        // still gets 32.
        const int32_t ticks = std::max(core::SecondsToTicks(time, _contexts.time.FixedStep), least);
        TimeoutEntity& timeout = CreateFlightTimeout(_contexts, ball.ball().Id, ticks);
        CopyFlight(timeout, ball);
        timeout.isLandInbounds(ball.isLandInbounds());
        // Both flags start from the ball's landing: a flight that lands in can win its owner the
        // point.
        timeout.isValidTrajectory(ball.isLandInbounds());
        timeout.isService(ball.isService());
        timeout.isInGame(ball.isInGame());
      }
    }
  }

 private:
  Contexts& _contexts;
  const ecs::Group<TimeoutEntity> _strokes;
  const ecs::Group<TimeoutEntity> _receivePositionTimeouts;
  const ecs::Group<GameEntity> _balls;
};

// Sets the timer to the receiver's planned contact.
class FlightTimeoutUpdateSystem : public ecs::IExecuteSystem {
 public:
  FlightTimeoutUpdateSystem(Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> remoteConfig)
      : _contexts(contexts),
        _remoteConfig(std::move(remoteConfig)),
        _receives(ApprovedInputs(contexts, I::PreReceiveBallInput)),
        _timeouts(contexts.timeout.GetGroup(T::AllOf(T::FixedTimer, T::FlightTimeout).NoneOf(T::Paused))) {}

  // Changes each running timer that isn't Paused, whichever input was approved, and finds the ball
  // by the id stored in the timer.
  void Execute() override {
    if (_receives.IsEmpty()) return;
    for (TimeoutEntity& timeout : _timeouts)
      Update(timeout, _contexts.game.GetEntitiesWithBall(timeout.flightTimeout().BallId).Single());
  }

 private:
  void Update(TimeoutEntity& timeout, const GameEntity& ball) const {
    // Without a planned contact there is no stroke to wait for: the timer keeps its remaining
    // ticks and decides the point when it expires.
    if (!ball.hasStrokeContact()) {
      timeout.isDecisive(true);
      return;
    }
    const float step = _contexts.time.FixedStep;
    const float tolerance = _remoteConfig->GeneralLatencyTolerance +
                            GameplayParameters::StrokeToleranceForEntity(ball, *_remoteConfig, step);
    // With a duration of 100 and 70 ticks left, 30 have elapsed. A contact at tick 50 is then 20
    // away, and a tolerance of 8 leaves 28 ticks.
    const int32_t elapsed = timeout.flightTimeout().TicksDuration - timeout.fixedTimer().Ticks;
    const int32_t untilContact = ball.strokeContact().TicksFromInitialPosition - elapsed;
    // A contact that is overdue by more than the tolerance would give a negative number, so the
    // timer stops at 0.
    const int32_t ticks = std::max(untilContact + core::SecondsToTicks(tolerance, step), 0);
    timeout.ReplaceFixedTimer(ticks);
    // Keeps the total consistent with the new remainder, so that a second update still finds the
    // right elapsed time: in the example above 58 - 28 is again 30.
    timeout.ReplaceFlightTimeout(timeout.flightTimeout().BallId, elapsed + ticks);
    CopyStrokeContact(timeout, ball);
    timeout.isStrokable(true);
    // While the ball is in the game the timer must not be Decisive, because
    // StrokeFlightTimeoutCancelSystem spares Decisive timers and the stroke couldn't end it.
    timeout.isDecisive(!ball.isInGame());
  }

  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _remoteConfig;
  const ecs::Group<InputEntity> _receives;
  const ecs::Group<TimeoutEntity> _timeouts;
};

// Ends the timer when the player reports that no stroke will come.
class FlightTimeoutUpdateOnStrokeMissSystem : public ecs::IExecuteSystem {
 public:
  explicit FlightTimeoutUpdateOnStrokeMissSystem(Contexts& contexts)
      : _noStrokes(ApprovedInputs(contexts, I::PreNoStrokeInput)),
        _timeouts(contexts.timeout.GetGroup(
            T::AllOf(T::FixedTimer, T::FlightTimeout, T::Strokable).NoneOf(T::Paused))) {}

  void Execute() override {
    if (_noStrokes.IsEmpty()) return;
    for (TimeoutEntity& timeout : _timeouts) {
      timeout.ReplaceFixedTimer(0);
      // Set by hand together with the zero, so that StrokeTimeoutSystem's group matches without
      // waiting for a countdown to notice it.
      timeout.isExpired(true);
    }
  }

 private:
  const ecs::Group<InputEntity> _noStrokes;
  const ecs::Group<TimeoutEntity> _timeouts;
};

// An approved stroke ends the wait for the receiver, so the flight's timer goes without deciding
// anything. Decisive timers stay, because their flight has already been left to settle the point.
// With no ball in the game, a stroke cancels nothing.
class StrokeFlightTimeoutCancelSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeFlightTimeoutCancelSystem(Contexts& contexts)
      : _strokes(ApprovedInputs(contexts, I::PreStrokeInput)),
        _balls(BallsInGame(contexts)),
        _timeouts(contexts.timeout.GetGroup(T::FlightTimeout.NoneOf(T::Decisive))) {}

  void Execute() override {
    if (_strokes.IsEmpty() || _balls.IsEmpty()) return;
    for (TimeoutEntity& timeout : _timeouts) timeout.Destroy();
  }

 private:
  const ecs::Group<InputEntity> _strokes;
  const ecs::Group<GameEntity> _balls;
  const ecs::Group<TimeoutEntity> _timeouts;
};

// A new serve destroys the timers of all earlier flights and strokes at once, because one that ran out in the
// same step would decide the new rally.
class FlightTimeoutResetSystem : public ecs::IExecuteSystem {
 public:
  explicit FlightTimeoutResetSystem(Contexts& contexts)
      : _service(contexts.gameState.GetGroup(
            GameStateMatcher::AnyOf(GameStateMatcher::StartRally, GameStateMatcher::RetryServe))),
        _timeouts(contexts.timeout.GetGroup(
            T::AnyOf(T::FlightTimeout, T::ReceivePositionTimeout, T::StrokeDelay))) {}

  void Execute() override {
    if (_service.IsEmpty()) return;
    // Decisive and Paused timers go too, since the group excludes neither.
    for (TimeoutEntity& timeout : _timeouts) timeout.Destroy();
  }

 private:
  const ecs::Group<GameStateEntity> _service;
  const ecs::Group<TimeoutEntity> _timeouts;
};

// When no stroke came, lets the rest of the flight decide.
class StrokeTimeoutSystem : public ecs::IExecuteSystem {
 public:
  explicit StrokeTimeoutSystem(Contexts& contexts)
      : _contexts(contexts),
        _timeouts(contexts.timeout.GetGroup(T::AllOf(T::FlightTimeout, T::FlightState, T::Strokable,
                                                     T::Expired, T::StrokeContact, T::Owner))) {}

  void Execute() override {
    using C = TimeoutComponentsLookup;
    for (const TimeoutEntity& old : _timeouts) {
      // The old timer is removed on expiry, so a new entity carries the flight on. It isn't
      // Strokable, which keeps it out of this system's group and lets it count as a deciding
      // flight.
      TimeoutEntity& timeout =
          CreateFlightTimeout(_contexts, old.flightTimeout().BallId, GetFlightTimeoutDuration(old));
      for (const uint32_t component : {C::FlightState, C::Owner, C::StrokeContact})
        timeout.CopyComponent(component, old, component);
      timeout.isLandInbounds(old.isLandInbounds());
      timeout.isValidTrajectory(old.isLandInbounds());
      timeout.isThrow(old.isThrow());
      // InGame has to be carried over, because the deciding flights require it; the same goes for
      // the owner copied above.
      timeout.isInGame(old.isInGame());
      timeout.isService(old.isService());
      timeout.isDecisive(true);
    }
  }

 private:
  // From the planned contact until the ball has left the game.
  int32_t GetFlightTimeoutDuration(const TimeoutEntity& timeout) const {
    const float step = _contexts.time.FixedStep;
    const float untilContact = step * static_cast<float>(timeout.strokeContact().TicksFromInitialPosition);
    // If the ball is out of the game after 2 seconds and contact was planned at tick 60 with a
    // step of 0.02, 2 - 1.2 leaves 0.8 seconds, or 40 ticks. The tolerance that the old timer
    // waited beyond the contact isn't subtracted.
    return core::SecondsToTicks(TimeTillOutOfGame(_contexts, timeout.flightState()) - untilContact, step);
  }

  Contexts& _contexts;
  const ecs::Group<TimeoutEntity> _timeouts;
};

}  // namespace

// The two systems with a remote config take it in their constructors as a shared pointer, and the
// others need only the contexts.
void RegisterFlightTimeoutSystems(SystemRegistry& registry) {
  AddSystems<ThrowFlightTimeoutCreateSystem, StrokeFlightTimeoutCreateSystem, FlightTimeoutUpdateSystem,
             FlightTimeoutUpdateOnStrokeMissSystem, StrokeFlightTimeoutCancelSystem, FlightTimeoutResetSystem,
             StrokeTimeoutSystem>(registry);
}

}  // namespace match
