/*
 * Schedules the moment at which a receiver's locked movement is released. For each receive input,
 * every matching ball in flight yields a delay in ticks: a ball with a stroke contact uses the
 * contact tick plus the stroke tolerance, a ball without one uses its second bounce. Each delay
 * becomes its own timeout entity carrying the player's id, so the release is left to whatever
 * handles expired timeouts. The two ball groups differ only in StrokeContact, so a ball is counted
 * in one of them.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/simulation/config/gameplay_parameters.h"
#include "match/simulation/systems/add_system.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match {

namespace {

// Creates the timeout that unlocks a receiver's movement once it is too late to strike. For modes in which
// players may let the ball pass.
class LockedMovementTimeoutCreateSystem : public ecs::IExecuteSystem {
 public:
  LockedMovementTimeoutCreateSystem(Contexts& contexts, std::shared_ptr<const GameplayRemoteConfig> config)
      : _contexts(contexts),
        _config(std::move(config)),
        _strokable(
            contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::FlightState,
                                                      GameMatcher::BallScore, GameMatcher::StrokeContact))),
        _unstrokable(contexts.game.GetGroup(
            GameMatcher::AllOf(GameMatcher::Ball, GameMatcher::FlightState, GameMatcher::BallScore)
                .NoneOf(GameMatcher::StrokeContact))),
        _receiveInputs(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

  void Execute() override {
    const float step = _contexts.time.FixedStep;
    for (InputEntity& input : _receiveInputs) {
      const int32_t player = input.receiveBallInput().OwnerId;
      for (GameEntity& ball : _strokable) {
        // The tolerance is in seconds and depends on the ball, so it is converted to ticks before
        // it is added to the contact tick. With a contact at tick 40 and a tolerance worth 5
        // ticks, the delay is 45.
        const float tolerance = GameplayParameters::StrokeToleranceForEntity(ball, *_config, step);
        Unlock(player, ball.strokeContact().TicksFromInitialPosition + core::SecondsToTicks(tolerance, step));
      }
      // Without a contact there is no strike to wait for, so the second bounce sets the limit.
      for (GameEntity& ball : _unstrokable)
        Unlock(player, core::SecondsToTicks(ball.flightState().Trajectory().TimeTillNthBounce(2), step));
    }
  }

 private:
  void Unlock(int32_t playerId, int32_t ticks) const {
    TimeoutEntity& timeout = _contexts.timeout.CreateEntity();
    timeout.AddFixedTimer(ticks);
    // The entity lives only for this one timer and goes away with it.
    timeout.isDestroyWhenExpired(true);
    timeout.AddResumeLockedMovement(playerId);
  }

  Contexts& _contexts;
  const std::shared_ptr<const GameplayRemoteConfig> _config;
  const ecs::Group<GameEntity> _strokable;
  const ecs::Group<GameEntity> _unstrokable;
  const ecs::Group<InputEntity> _receiveInputs;
};

}  // namespace

void RegisterLockedMovementTimeoutCreateSystem(SystemRegistry& registry) {
  AddSystem<LockedMovementTimeoutCreateSystem>(registry);
}

}  // namespace match
