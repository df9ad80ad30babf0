#include "match/rules/flow/replay_match_end_server_system.h"

#include "match/model/components/end_game_component.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/messages/replay_match_ended_message.h"
#include "match/rules/i_gameplay_match_server.h"
#include "match/rules/replay_divergence_stats.h"

namespace match {

using S = GameStateMatcher;

ReplayMatchEndServerSystem::ReplayMatchEndServerSystem(Contexts& contexts,
                                                       core::Ref<IGameplayMatchServer> server,
                                                       ReplayOutcome outcome,
                                                       std::shared_ptr<ReplayDivergenceStats> stats)
    : _server(std::move(server)),
      _outcome(outcome),
      _stats(std::move(stats)),
      _ended(contexts.gameState.GetGroup(
          S::AllOf(S::GameState, S::EndGame, S::Score, S::Replay).NoneOf(S::MatchEndPacketSent))) {}

void ReplayMatchEndServerSystem::Execute() {
  for (GameStateEntity& state : _ended) {
    ForceRecordedOutcome(state);
    const std::vector<int32_t>& forfeiters = state.endGame().Forfeiters;
    ReplayMatchEndedMessage message;
    // Players' ids count from 1, in the order of the teams.
    for (const Team team : {Team::A, Team::B}) {
      message.scores[team] = state.score().GetTeamScore(team);
      message.forfeited[team] = std::ranges::count(forfeiters, static_cast<int32_t>(team)) != 0;
    }
    _server->SendReplayMatchEnd(message);
    state.isMatchEndPacketSent(true);
  }
}

void ReplayMatchEndServerSystem::ForceRecordedOutcome(GameStateEntity& state) const {
  ScoreComponent& score = state.score();
  if (!_outcome.recorded) return;
  if (score.ScoreTeamA == _outcome.scoreTeamA && score.ScoreTeamB == _outcome.scoreTeamB) return;
  if (_stats) _stats->CountWrongRally();
  score.ScoreTeamA = _outcome.scoreTeamA;
  score.ScoreTeamB = _outcome.scoreTeamB;
  const std::vector<int32_t> forfeiters = state.endGame().Forfeiters;
  state.ReplaceEndGame(_outcome.winner, forfeiters);
}

}  // namespace match
