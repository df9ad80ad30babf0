#include "match/rules/flow/player_score_validation_system.h"

#include "match/model/components/point_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/scored_component.h"
#include "match/model/components/team_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"

namespace match {

PlayerScoreValidationSystem::PlayerScoreValidationSystem(Contexts& contexts)
    : _points(contexts.gameState.GetGroup(GameStateMatcher::AllOf(
          GameStateMatcher::GameState, GameStateMatcher::Point, GameStateMatcher::Intermission))),
      _players(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Team))) {}

void PlayerScoreValidationSystem::Execute() {
  for (GameStateEntity& state : _points) {
    const Team scoringTeam = state.point().ScoringTeam;
    for (GameEntity& player : _players) {
      if (player.team().Team == scoringTeam) {
        const bool isAce = CheckAce(player);
        if (!player.hasScored() || player.scored().Ace != isAce) player.ReplaceScored(isAce);
      } else if (player.hasScored()) {
        player.RemoveScored();
      }
    }
  }
}

bool PlayerScoreValidationSystem::CheckAce(const GameEntity& player) const {
  const GameEntity& other = GetOtherPlayer(player);
  return player.rallyPlayerStrokeCounter().count != 0 && other.rallyPlayerStrokeCounter().count == 0;
}

const GameEntity& PlayerScoreValidationSystem::GetOtherPlayer(const GameEntity& player) const {
  for (const GameEntity& other : _players)
    if (&other != &player) return other;
  throw core::OutOfRange("Attempting to get a second player when there's none!");
}

}  // namespace match
