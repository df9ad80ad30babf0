#include "match/rules/flow/forfeit_system.h"

#include "match/model/components/clock_component.h"
#include "match/model/components/forfeit_input_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_entity.h"

namespace match {

ForfeitSystem::ForfeitSystem(Contexts& contexts)
    : _contexts(contexts),
      _players(contexts.game.GetGroup(GameMatcher::Player)),
      _running(contexts.gameState.GetGroup(
          GameStateMatcher::AllOf(GameStateMatcher::GameState, GameStateMatcher::Score)
              .NoneOf(GameStateMatcher::EndGame))) {}

void ForfeitSystem::Execute() {
  for (const GameEntity& player : _players) {
    const int32_t id = player.player().Id;
    for (const InputEntity& input : _contexts.input.GetEntitiesWithForfeitInput(id)) {
      if (input.forfeitInput().SimulationTick != player.clock().Tick) continue;
      const Team winner = player.team().Team == Team::A ? Team::B : Team::A;
      for (GameStateEntity& state : _running) state.AddEndGame(winner, {id});
    }
  }
}

}  // namespace match
