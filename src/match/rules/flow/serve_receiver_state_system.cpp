#include "match/rules/flow/serve_receiver_state_system.h"

#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"

namespace match {

ServeReceiverStateSystem::ServeReceiverStateSystem(Contexts& contexts)
    : _service(contexts.gameState.GetGroup(
          GameStateMatcher::AnyOf(GameStateMatcher::StartRally, GameStateMatcher::RetryServe))),
      _players(contexts.game.GetGroup(GameMatcher::Player)),
      _receivers(contexts.game.GetGroup(GameMatcher::Receiver)) {}

void ServeReceiverStateSystem::Execute() {
  if (!_service.IsEmpty())
    for (GameEntity& player : _players) player.isServiceReceiver(!player.hasServer());
  for (GameEntity& receiver : _receivers) receiver.isServiceReceiver(false);
}

}  // namespace match
