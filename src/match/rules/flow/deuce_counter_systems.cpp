#include "match/rules/flow/deuce_counter_systems.h"

#include "match/model/components/deuce_counter_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"

namespace match {

using S = GameStateMatcher;

DeuceCounterSystem::DeuceCounterSystem(Contexts& contexts)
    : _points(contexts.gameState.GetGroup(S::AllOf(S::Point, S::Score, S::Rules))),
      _counters(contexts.game.GetGroup(GameMatcher::DeuceCounter)) {}

void DeuceCounterSystem::Execute() {
  for (GameStateEntity& state : _points) {
    const ScoreComponent& score = state.score();
    if (score.ScoreTeamA != score.ScoreTeamB) continue;
    if (score.ScoreTeamA != state.rules().Rules->PointsToWinGame() - 2) continue;
    for (GameEntity& counter : _counters) ++counter.deuceCounter().Count;
  }
}

DeuceCounterResetSystem::DeuceCounterResetSystem(Contexts& contexts)
    : _startRally(contexts.gameState.GetGroup(S::StartRally)),
      _counters(contexts.game.GetGroup(GameMatcher::DeuceCounter)) {}

void DeuceCounterResetSystem::Execute() {
  if (_startRally.IsEmpty()) return;
  for (GameEntity& counter : _counters) counter.deuceCounter().Count = 0;
}

}  // namespace match
