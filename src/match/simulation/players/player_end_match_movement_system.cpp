#include "match/simulation/players/player_end_match_movement_system.h"

#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"

namespace match {

PlayerEndMatchMovementSystem::PlayerEndMatchMovementSystem(Contexts& contexts)
    : _runners(contexts.game.GetGroup(
          GameMatcher::AllOf(GameMatcher::Position, GameMatcher::Movement, GameMatcher::Clockable))),
      _endedGames(contexts.gameState.GetGroup(
          GameStateMatcher::AllOf(GameStateMatcher::GameState, GameStateMatcher::EndGame))) {}

void PlayerEndMatchMovementSystem::Execute() {
  if (_endedGames.IsEmpty()) return;
  for (GameEntity& runner : _runners) runner.RemoveMovement();
}

}  // namespace match
