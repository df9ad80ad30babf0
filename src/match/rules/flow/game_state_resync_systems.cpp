#include "match/rules/flow/game_state_resync_systems.h"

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

namespace match {

using S = GameStateMatcher;

static void SendGameState(Contexts& contexts, int32_t recipient) {
  RemoteStateEntity& request = contexts.remoteState.CreateEntity();
  request.isResyncGameState(true);
  request.AddResyncRecipient(recipient);
}

GameStateWatcherSystem::GameStateWatcherSystem(Contexts& contexts)
    : ReactiveSystem(contexts.gameState,
                     {S::StartRally.AddedOrRemoved(), S::Serve.AddedOrRemoved(), S::OfficialReview.Added(),
                      S::Intermission.Added(), S::RetryServe.AddedOrRemoved(), S::EndGame.Added()}),
      _contexts(contexts),
      _players(contexts.game.GetGroup(GameMatcher::Player)),
      _spectators(contexts.game.GetGroup(GameMatcher::Spectator)) {}

bool GameStateWatcherSystem::Filter(GameStateEntity& entity) { return entity.isGameState(); }

void GameStateWatcherSystem::ExecuteOn(const std::vector<GameStateEntity*>&) {
  for (const GameEntity& player : _players) SendGameState(_contexts, player.player().Id);
  for (const GameEntity& spectator : _spectators) SendGameState(_contexts, spectator.spectator().Id);
}

GameStatePreResyncSystem::GameStatePreResyncSystem(Contexts& contexts)
    : _contexts(contexts), _requests(ApprovedInputs(contexts, InputMatcher::PreResyncInput)) {}

void GameStatePreResyncSystem::Execute() {
  for (const InputEntity& request : _requests) SendGameState(_contexts, request.preResyncInput().OwnerId);
}

}  // namespace match
