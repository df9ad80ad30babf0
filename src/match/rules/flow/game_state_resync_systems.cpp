/*
 * Asks for the game state to be sent to clients, by creating request entities in the remote state
 * context. One system reacts to changes of the game state and addresses all players and
 * spectators; the other answers approved requests from single clients. Both go through
 * SendGameState, which doesn't send anything itself but leaves an entity for another system to
 * pick up.
 */
#include "match/ecs/group.h"
#include "match/ecs/reactive_system.h"
#include "match/model/components/player_component.h"
#include "match/model/components/pre_resync_input_component.h"
#include "match/model/components/spectator_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/simulation/server/approved_inputs.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using S = GameStateMatcher;

// Creates one request per recipient. It carries no copy of the state, just the flag and the
// recipient's id.
void SendGameState(Contexts& contexts, int32_t recipient) {
  RemoteStateEntity& request = contexts.remoteState.CreateEntity();
  request.isResyncGameState(true);
  request.AddResyncRecipient(recipient);
}

// Sends clients the game state when something changes in it that they must know of.
class GameStateWatcherSystem : public ecs::ReactiveSystem<GameStateEntity> {
 public:
  // For StartRally, Serve and RetryServe the removal counts as well as the addition, so the
  // cleanup of a one-step order triggers another send. The removal of OfficialReview, Intermission
  // or EndGame triggers none.
  explicit GameStateWatcherSystem(Contexts& contexts)
      : ReactiveSystem(contexts.gameState,
                       {S::StartRally.AddedOrRemoved(), S::Serve.AddedOrRemoved(), S::OfficialReview.Added(),
                        S::Intermission.Added(), S::RetryServe.AddedOrRemoved(), S::EndGame.Added()}),
        _contexts(contexts),
        _players(contexts.game.GetGroup(GameMatcher::Player)),
        _spectators(contexts.game.GetGroup(GameMatcher::Spectator)) {}

 protected:
  // Entities in this context that lack GameState, such as the areas of players, are ignored.
  bool Filter(GameStateEntity& entity) override { return entity.isGameState(); }
  // The list of changed states is not used: two players and one spectator give three requests,
  // however many states changed.
  void ExecuteOn(const std::vector<GameStateEntity*>&) override {
    for (const GameEntity& player : _players) SendGameState(_contexts, player.player().Id);
    for (const GameEntity& spectator : _spectators) SendGameState(_contexts, spectator.spectator().Id);
  }

 private:
  Contexts& _contexts;
  const ecs::Group<GameEntity> _players;
  const ecs::Group<GameEntity> _spectators;
};

// Sends a client the game state when it asks for it.
class GameStatePreResyncSystem : public ecs::IExecuteSystem {
 public:
  explicit GameStatePreResyncSystem(Contexts& contexts)
      : _contexts(contexts), _requests(ApprovedInputs(contexts, InputMatcher::PreResyncInput)) {}

  void Execute() override {
    // The answer goes to the owner of the input alone, and without any change in the game state.
    for (const InputEntity& request : _requests) SendGameState(_contexts, request.preResyncInput().OwnerId);
  }

 private:
  Contexts& _contexts;
  const ecs::Group<InputEntity> _requests;
};

}  // namespace

void RegisterGameStateResyncSystems(SystemRegistry& registry) {
  AddSystems<GameStateWatcherSystem, GameStatePreResyncSystem>(registry);
}

}  // namespace match
