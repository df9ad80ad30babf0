/*
 * Carries game state messages from the network callback into the simulation step. Each message
 * becomes an entity of its own in the remote state context, and Execute() later applies one such
 * record to the game state entities and marks it as processed. Messages that arrive between two
 * steps are therefore not merged, but taken up one per call.
 */
#include "match/ecs/group.h"
#include "match/ecs/pending_component.h"
#include "match/ecs/system.h"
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
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// The server alone decides the game state: its oldest waiting record replaces whatever the client predicted.
class GameStateClientSystem : public ecs::IExecuteSystem {
 public:
  GameStateClientSystem(std::shared_ptr<GameplayClient> client, Contexts& contexts)
      : _client(std::move(client)),
        _contexts(contexts),
        _records(contexts.remoteState.GetGroup(RemoteStateMatcher::GameStateRemoteState)),
        _gameStates(contexts.gameState.GetGroup(
            GameStateMatcher::AllOf(GameStateMatcher::GameState, GameStateMatcher::Score))) {
    // The handler holds a plain pointer to this system, so it must be removed before the system is
    // gone; the destructor does that.
    _client->OnGameStateChange(
        [this](const GameStateRemoteStateComponent& record) { CreateGameState(record); });
  }
  // ResetHandlers() also removes the handlers for ball states, player states and joined players,
  // not just the one set here.
  ~GameStateClientSystem() override { _client->ResetHandlers(); }
  void Execute() override {
    RemoteStateEntity* oldest = nullptr;
    // Records of ticks 12, 10 and 11 give 10. On equal ticks the strict comparison keeps the
    // record found first.
    for (RemoteStateEntity& state : _records)
      if (!oldest ||
          state.gameStateRemoteState().SimulationTick < oldest->gameStateRemoteState().SimulationTick)
        oldest = &state;
    if (!oldest) return;
    for (GameStateEntity& entity : _gameStates) ApplyRecord(entity, oldest->gameStateRemoteState());
    // Marked even if there was no game state entity to apply it to, so the record is used up
    // either way.
    oldest->isProcessed(true);
  }

 private:
  void CreateGameState(const GameStateRemoteStateComponent& record) {
    ecs::PendingComponent<GameStateRemoteStateComponent> state(
        _contexts.remoteState.CreateEntity(), RemoteStateMatcher::GameStateRemoteState.component);
    *state = record;
    // Comes last, when the values have been filled in.
    state.Add();
  }

  static void ApplyRecord(GameStateEntity& entity, const GameStateRemoteStateComponent& record) {
    entity.clock().Tick = record.SimulationTick;
    ApplyServeState(entity, record);
    OverwriteGameState(entity, record);
    entity.isCleared(record.Cleared);
    entity.ReplaceRallyCounter(record.Rally, record.OfficialRally);

    ScoreComponent& score = entity.score();
    // Must be compared before the new values are written below, or a change would never show.
    // Going from 1:0 to 1:1 sets the flag; an equal score leaves it as it was.
    if (score.ScoreTeamA != record.ScoreTeamA || score.ScoreTeamB != record.ScoreTeamB)
      entity.isUpdateScore(true);
    score.ScoreTeamA = record.ScoreTeamA;
    score.ScoreTeamB = record.ScoreTeamB;
  }

  const std::shared_ptr<GameplayClient> _client;
  Contexts& _contexts;
  const ecs::Group<RemoteStateEntity> _records;
  const ecs::Group<GameStateEntity> _gameStates;
};

}  // namespace

void RegisterGameStateClientSystem(SystemRegistry& registry) {
  AddSystem<GameStateClientSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<GameStateClientSystem>(build.Services.Get<GameplayClient>(), build.Contexts);
  });
}

}  // namespace match
