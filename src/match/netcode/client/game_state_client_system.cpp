#include "match/netcode/client/game_state_client_system.h"

#include "match/ecs/spare.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/game_state_remote_state_component.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/remote_state_context.h"
#include "match/model/remote_state_matcher.h"
#include "match/netcode/apply_serve_state.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/rules/flow/client_game_state_systems.h"

namespace match {

GameStateClientSystem::GameStateClientSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts)
    : _client(std::move(client)),
      _contexts(contexts),
      _records(contexts.remoteState.GetGroup(RemoteStateMatcher::GameStateRemoteState)),
      _gameStates(contexts.gameState.GetGroup(
          GameStateMatcher::AllOf(GameStateMatcher::GameState, GameStateMatcher::Score))) {
  _client->OnGameStateChange(
      [this](const GameStateRemoteStateComponent& record) { CreateGameState(record); });
}

GameStateClientSystem::~GameStateClientSystem() { _client->ResetHandlers(); }

void GameStateClientSystem::CreateGameState(const GameStateRemoteStateComponent& record) {
  ecs::Spare<GameStateRemoteStateComponent> state(_contexts.remoteState.CreateEntity(),
                                                  RemoteStateMatcher::GameStateRemoteState.component);
  *state = record;
  state.Add();
}

void GameStateClientSystem::Execute() {
  RemoteStateEntity* oldest = nullptr;
  for (RemoteStateEntity& state : _records)
    if (!oldest ||
        state.gameStateRemoteState().SimulationTick < oldest->gameStateRemoteState().SimulationTick)
      oldest = &state;
  if (!oldest) return;
  for (GameStateEntity& entity : _gameStates) TakeOver(entity, oldest->gameStateRemoteState());
  oldest->isProcessed(true);
}

void GameStateClientSystem::TakeOver(GameStateEntity& entity, const GameStateRemoteStateComponent& record) {
  entity.clock().Tick = record.SimulationTick;
  ApplyServeState(entity, record);
  OverwriteGameState(entity, record);
  entity.isCleared(record.Cleared);
  entity.ReplaceRallyCounter(record.Rally, record.OfficialRally);

  ScoreComponent& score = entity.score();
  if (score.ScoreTeamA != record.ScoreTeamA || score.ScoreTeamB != record.ScoreTeamB)
    entity.isUpdateScore(true);
  score.ScoreTeamA = record.ScoreTeamA;
  score.ScoreTeamB = record.ScoreTeamB;
}

}  // namespace match
