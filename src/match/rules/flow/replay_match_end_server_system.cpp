/*
 * Closes a replayed match: the recorded result is forced onto the game state first, and only then
 * is the message built from that state, so the message carries the corrected score. The system
 * exists only when the build's services hold a ReplayOutcome. It selects states that have both an
 * end and a score and have not been reported yet.
 */
#include "engine/core/ref.h"
#include "match/ecs/group.h"
#include "match/ecs/system.h"
#include "match/model/components/end_game_component.h"
#include "match/model/components/score_component.h"
#include "match/model/contexts.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/messages/replay_match_ended_message.h"
#include "match/rules/flow/match_end_server_system.h"
#include "match/rules/i_gameplay_match_server.h"
#include "match/rules/match_end.h"
#include "match/rules/replay_divergence_stats.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using S = GameStateMatcher;

// Ends a recorded match that is run again. If the result differs from the record, the record counts.
class ReplayMatchEndServerSystem : public ecs::IExecuteSystem {
 public:
  // `stats` counts the corrections, and may be null.
  ReplayMatchEndServerSystem(Contexts& contexts, core::Ref<IGameplayMatchServer> server,
                             ReplayOutcome outcome, std::shared_ptr<ReplayDivergenceStats> stats)
      : _server(std::move(server)),
        _outcome(outcome),
        _stats(std::move(stats)),
        _ended(contexts.gameState.GetGroup(
            S::AllOf(S::GameState, S::EndGame, S::Score, S::Replay).NoneOf(S::MatchEndPacketSent))) {}

  void Execute() override {
    for (GameStateEntity& state : _ended) {
      ForceRecordedOutcome(state);
      // Taken after ForceRecordedOutcome on purpose, because that call may replace the EndGame
      // component this reference points into.
      const std::vector<int32_t>& forfeiters = state.endGame().Forfeiters;
      ReplayMatchEndedMessage message;
      // Forfeiters lists player ids. Each player's id equals the number of their team.
      for (const Team team : {Team::A, Team::B}) {
        message.scores[team] = FinalScore(state, team);
        // If the list holds only Team::A's number, A is reported as forfeiting and B is not. An
        // empty list gives false for both.
        message.forfeited[team] = std::ranges::count(forfeiters, static_cast<int32_t>(team)) != 0;
      }
      _server->SendReplayMatchEnd(message);
      // The group excludes this mark, so setting it keeps the next Execute from sending the
      // message again.
      state.isMatchEndPacketSent(true);
    }
  }

 private:
  void ForceRecordedOutcome(GameStateEntity& state) const {
    ScoreComponent& score = state.score();
    // An outcome without a recorded result leaves the replay's own result standing.
    if (!_outcome.recorded) return;
    // Only the scores decide whether there is a correction. With 7:5 on both sides the EndGame
    // component stays untouched, its winner included.
    if (score.ScoreTeamA == _outcome.scoreTeamA && score.ScoreTeamB == _outcome.scoreTeamB) return;
    if (_stats) _stats->CountWrongRally();
    score.ScoreTeamA = _outcome.scoreTeamA;
    score.ScoreTeamB = _outcome.scoreTeamB;
    // A copy, not a reference, since ReplaceEndGame replaces the component that owns this list.
    // The record supplies the winner, while the forfeiters stay those of the replay.
    const std::vector<int32_t> forfeiters = state.endGame().Forfeiters;
    state.ReplaceEndGame(_outcome.winner, forfeiters);
  }

  const core::Ref<IGameplayMatchServer> _server;
  const ReplayOutcome _outcome;
  const std::shared_ptr<ReplayDivergenceStats> _stats;
  const ecs::Group<GameStateEntity> _ended;
};

}  // namespace

void RegisterReplayMatchEndServerSystem(SystemRegistry& registry) {
  AddSystem<ReplayMatchEndServerSystem>(registry, [](MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
    const auto outcome = build.Services.Find<ReplayOutcome>();
    if (!outcome) return nullptr;  // not a replay
    return std::make_shared<ReplayMatchEndServerSystem>(build.Contexts,
                                                        build.Services.Get<IGameplayMatchServer>(), *outcome,
                                                        build.Services.Find<ReplayDivergenceStats>());
  });
}

}  // namespace match
