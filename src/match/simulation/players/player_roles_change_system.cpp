/*
 * Goes through the stroke inputs first and the receive inputs second, and sets the roles of the
 * players whose ids they carry. The order matters for a player with both inputs: the first loop
 * clears his receiver component, the second adds it anew and takes the stroker flag back, so he
 * ends as the receiver. Becoming the receiver also locks his movement and starts a timer that
 * blocks move input.
 */
#include "match/ecs/group.h"
#include "match/ecs/occasional_system.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/timeout_context.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// A player who strikes becomes the stroker; one who is about to receive becomes the receiver.
class PlayerRolesChangeSystem : public ecs::OccasionalSystem {
 public:
  PlayerRolesChangeSystem(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
      : OccasionalSystem(contexts.input.GetGroup(
            InputMatcher::AnyOf(InputMatcher::StrokeInput, InputMatcher::ReceiveBallInput))),
        _contexts(contexts),
        _config(std::move(config)),
        _strokeInputs(contexts.input.GetGroup(InputMatcher::StrokeInput)),
        _receiveInputs(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

  void Execute() override {
    for (InputEntity& input : _strokeInputs) {
      GameEntity& player = _contexts.game.GetEntitiesWithPlayer(input.strokeInput().OwnerId).Single();
      player.isStroker(true);
      if (player.hasServing()) player.RemoveServing();
      if (player.hasReceiver()) player.RemoveReceiver();
    }
    for (InputEntity& input : _receiveInputs) {
      const ReceiveBallInputComponent& receive = input.receiveBallInput();
      GameEntity& player = _contexts.game.GetEntitiesWithPlayer(receive.OwnerId).Single();
      // A player who already is the receiver keeps his ball, and no second timer is started for
      // him.
      if (player.hasReceiver()) continue;
      player.isStroker(false);
      player.AddReceiver(receive.BallId);
      player.isLockedMovement(true);
      player.isServiceReceiver(false);

      TimeoutEntity& block = _contexts.timeout.CreateEntity();
      // The setting is in milliseconds and the conversion takes seconds: 2000 ms are 2 s, which at
      // a fixed step of 0.02 s makes 100 ticks.
      block.AddFixedTimer(
          core::SecondsToTicks(_config->Parameters.MoveInputBlockTimeMs() / 1000, _contexts.time.FixedStep));
      block.isBlockMoveInput(true);
      // The system keeps no reference to the timer, so this flag has to see to its removal.
      block.isDestroyWhenExpired(true);
    }
  }

 private:
  Contexts& _contexts;
  const std::shared_ptr<const GameplayConfig> _config;
  const ecs::Group<InputEntity> _strokeInputs;
  const ecs::Group<InputEntity> _receiveInputs;
};

}  // namespace

void RegisterPlayerRolesChangeSystem(SystemRegistry& registry) {
  AddSystem<PlayerRolesChangeSystem>(registry);
}

}  // namespace match
