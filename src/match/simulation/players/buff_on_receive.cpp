/*
 * Turns receive inputs into calls of a skill's Act. The same group of inputs is handed to
 * OccasionalSystem and walked in Execute, which looks up player and ball by the ids in each input.
 * Derived classes supply only the effect.
 */
#include "match/simulation/players/buff_on_receive.h"

#include "match/model/components/flight_state_component.h"
#include "match/model/components/owner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"

namespace match {

BuffOnReceive::BuffOnReceive(Contexts& contexts, std::shared_ptr<const GameplayConfig> config)
    : OccasionalSystem(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)),
      _contexts(contexts),
      _config(std::move(config)),
      _receiveInputs(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

void BuffOnReceive::Execute() {
  for (InputEntity& input : _receiveInputs) {
    const ReceiveBallInputComponent& receive = input.receiveBallInput();
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(receive.OwnerId)) {
      for (const GameEntity& ball : _contexts.game.GetEntitiesWithBall(receive.BallId)) {
        // A ball without an owner is skipped, and hasOwner must be tested before owner() is read.
        // The ball also needs a flight state once Act is due.
        const bool fromOpponent = ball.hasOwner() && ball.owner().Id != player.player().Id;
        if (fromOpponent && player.hasStrokeContact()) Act(player, ball.flightState().StrokeType());
      }
    }
  }
}

}  // namespace match
