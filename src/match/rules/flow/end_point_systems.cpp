#include "match/rules/flow/end_point_systems.h"

#include "match/ecs/remove_present.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/server_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/simulation/config/rules.h"

namespace match {

using S = GameStateMatcher;

// No serve follows a game's end, though a player may have forfeited between a fault and its second serve.
EndServeSystem::EndServeSystem(Contexts& contexts)
    : _retry(contexts.gameState.GetGroup(
          S::AllOf(S::Intermission, S::Expired).AndAnyOf(S::Fault, S::Let).NoneOf(S::EndGame))),
      _servers(contexts.game.GetGroup(GameMatcher::Server)) {}

void EndServeSystem::Execute() {
  for (GameStateEntity& state : _retry) {
    const GameEntity& server = _servers.Single();
    const bool counts = state.isFault() && !server.isRetryServeIndefinetely();
    state.AddRetryServe(server.server().TimesTried + (counts ? 1 : 0), state.isLet());
    ecs::RemovePresent(state, {S::Let, S::Fault, S::Intermission});
  }
}

EndRallySystem::EndRallySystem(Contexts& contexts)
    : _rallyEnd(contexts.gameState.GetGroup(
          S::AllOf(S::Score, S::Rules, S::Point, S::Intermission, S::Expired).NoneOf(S::EndGame))),
      _scores(contexts.gameState.GetGroup(S::Score)) {}

void EndRallySystem::Execute() {
  for (GameStateEntity& state : _rallyEnd) {
    ecs::RemovePresent(state, {S::Point, S::Intermission});

    const ScoreComponent& score = state.score();
    Rules& rules = *state.rules().Rules;
    if (score.IsGame(rules.PointsToWinGame())) {
      state.AddEndGame(score.ScoreTeamA > score.ScoreTeamB ? Team::A : Team::B, {});
    } else {
      state.AddStartRally(rules.GetServer(score.ScoreTeamA, score.ScoreTeamB));
    }

    for (GameStateEntity& scored : _scores) {
      ScoreComponent& course = scored.score();
      course.RallyLengths.push_back(course.CurrentRallyLength);
      // A rally without a stroke has left no values.
      course.LastStrokeRadialError.resize(course.RallyLengths.size());
      course.LastStrokeBallScore.resize(course.RallyLengths.size());
    }
  }
}

RallyCounterSystem::RallyCounterSystem(Contexts& contexts)
    : _rallies(contexts.gameState.GetGroup(S::StartRally)),
      _serves(contexts.gameState.GetGroup(S::AnyOf(S::StartRally, S::RetryServe))),
      _counters(contexts.gameState.GetGroup(S::RallyCounter)) {}

void RallyCounterSystem::Execute() {
  for (GameStateEntity& counter : _counters) {
    counter.rallyCounter().Rally += static_cast<int32_t>(_serves.Count());
    counter.rallyCounter().OfficialRally += static_cast<int32_t>(_rallies.Count());
  }
}

}  // namespace match
