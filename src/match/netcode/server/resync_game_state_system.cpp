/*
 * Writes game state records addressed to single recipients. There are two ways in: a remote state
 * entity that carries both a ResyncGameState flag and a recipient, which arrives through Filter
 * and ExecuteOn, and the relay's OnResync event, which calls the same creating method directly,
 * without waiting for ExecuteOn. The answer is a new entity in the same context that the system
 * observes.
 */
#include "engine/core/event.h"
#include "match/ecs/pending_component.h"
#include "match/ecs/reactive_system.h"
#include "match/model/components/resync_recipient_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_entity.h"
#include "match/model/remote_state_matcher.h"
#include "match/netcode/match_relay.h"
#include "match/netcode/server/add_relay_system.h"
#include "match/simulation/server/remote_state_util.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using R = RemoteStateMatcher;

// Answers each request for the game state, and everyone who joins a match under way, with a fresh record.
class ResyncGameStateSystem : public ecs::ReactiveSystem<RemoteStateEntity> {
 public:
  ResyncGameStateSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay)
      : ReactiveSystem(contexts.remoteState, {R::AllOf(R::ResyncGameState, R::ResyncRecipient).Added()}),
        _contexts(contexts),
        _gameStates(contexts.gameState.GetGroup(GameStateMatcher::GameState)),
        _onResync(relay->OnResync.Add([this](int16_t playerId) { CreateGameStateRemoteState(playerId); })) {}

 private:
  bool Filter(RemoteStateEntity& request) override {
    // ExecuteOn reads the recipient without asking again, so a request that has none must be
    // stopped here.
    return request.isResyncGameState() && request.hasResyncRecipient();
  }

  void ExecuteOn(const std::vector<RemoteStateEntity*>& requests) override {
    for (const RemoteStateEntity* request : requests)
      CreateGameStateRemoteState(request->resyncRecipient().RecipientId);
  }

  // Makes one answer for each game state entity, and none if there is no game state. The answer
  // gets a recipient but no ResyncGameState flag; with the flag it would match this system's own
  // trigger and be answered in turn.
  void CreateGameStateRemoteState(int32_t recipientId) {
    for (const GameStateEntity& state : _gameStates) {
      RemoteStateEntity& answer = _contexts.remoteState.CreateEntity();
      ecs::PendingComponent<GameStateRemoteStateComponent> record(answer, R::GameStateRemoteState.component);
      *record = RemoteStateUtil::CreateGameStateRemoteState(state);
      record.Replace();
      answer.AddResyncRecipient(recipientId);
    }
  }

  Contexts& _contexts;
  const ecs::Group<GameStateEntity> _gameStates;
  // Declared last because members are initialised in this order: _gameStates, which the handler
  // reads, exists before the handler is added.
  const core::Connection _onResync;
};

}  // namespace

void RegisterResyncGameStateSystem(SystemRegistry& registry) {
  AddRelaySystem<ResyncGameStateSystem>(registry);
}

}  // namespace match
