#include "match/netcode/server/resync_game_state_system.h"

#include "match/ecs/spare.h"
#include "match/model/components/resync_recipient_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_matcher.h"
#include "match/netcode/match_relay.h"
#include "match/simulation/server/remote_state_util.h"

namespace match {

using R = RemoteStateMatcher;

ResyncGameStateSystem::ResyncGameStateSystem(Contexts& contexts, const std::shared_ptr<IMatchRelay>& relay)
    : ReactiveSystem(contexts.remoteState, {R::AllOf(R::ResyncGameState, R::ResyncRecipient).Added()}),
      _contexts(contexts),
      _gameStates(contexts.gameState.GetGroup(GameStateMatcher::GameState)),
      _onResync(relay->OnResync.Add([this](int16_t playerId) { CreateGameStateRemoteState(playerId); })) {}

bool ResyncGameStateSystem::Filter(RemoteStateEntity& request) {
  return request.isResyncGameState() && request.hasResyncRecipient();
}

void ResyncGameStateSystem::ExecuteOn(const std::vector<RemoteStateEntity*>& requests) {
  for (const RemoteStateEntity* request : requests)
    CreateGameStateRemoteState(request->resyncRecipient().RecipientId);
}

void ResyncGameStateSystem::CreateGameStateRemoteState(int32_t recipientId) {
  for (const GameStateEntity& state : _gameStates) {
    RemoteStateEntity& answer = _contexts.remoteState.CreateEntity();
    ecs::Spare<GameStateRemoteStateComponent> record(answer, R::GameStateRemoteState.component);
    *record = RemoteStateUtil::CreateGameStateRemoteState(state);
    record.Replace();
    answer.AddResyncRecipient(recipientId);
  }
}

}  // namespace match
