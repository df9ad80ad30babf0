/*
 * Keeps the service-receiver mark on players. It is written for all players while the state has
 * StartRally or RetryServe, then persists until the player gets the Receiver component.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Marks the player who awaits the serve, until a ball is on its way.
class ServeReceiverStateSystem : public ecs::IExecuteSystem {
 public:
  explicit ServeReceiverStateSystem(Contexts& contexts)
      : _service(contexts.gameState.GetGroup(
            GameStateMatcher::AnyOf(GameStateMatcher::StartRally, GameStateMatcher::RetryServe))),
        _players(contexts.game.GetGroup(GameMatcher::Player)),
        _receivers(contexts.game.GetGroup(GameMatcher::Receiver)) {}

  void Execute() override {
    // Writes false as well as true, so a player who received before and now serves loses the mark.
    if (!_service.IsEmpty())
      for (GameEntity& player : _players) player.isServiceReceiver(!player.hasServer());
    // Runs outside service too, and comes last so that Receiver wins when both conditions hold in
    // one step.
    for (GameEntity& receiver : _receivers) receiver.isServiceReceiver(false);
  }

 private:
  const ecs::Group<GameStateEntity> _service;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _receivers;
};

}  // namespace

void RegisterServeReceiverStateSystem(SystemRegistry& registry) {
  AddSystem<ServeReceiverStateSystem>(registry);
}

}  // namespace match
