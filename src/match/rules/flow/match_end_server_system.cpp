/*
 * Watches the game state for a match that is over or no longer worth playing, and tells the server
 * once. A running match is cancelled when its latest rallies had no returns; an ended one has its
 * replay uploaded and is then either cancelled as stuck or summarised and sent. MatchEndPacketSent
 * is the shared mark that takes a state out of both groups, so each path has to set it. The
 * summary is gathered from the game, game state and timeout contexts, while the stuck check also
 * reads the input history.
 */
#include "match/rules/flow/match_end_server_system.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/time.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/consumable_component.h"
#include "match/model/components/court_terrain_component.h"
#include "match/model/components/end_game_component.h"
#include "match/model/components/football_goals_component.h"
#include "match/model/components/football_rules_component.h"
#include "match/model/components/match_start_timestamp_component.h"
#include "match/model/components/match_stats_invalid_tick_component.h"
#include "match/model/components/match_stats_string_skills_points_component.h"
#include "match/model/components/match_stats_winner_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/rules_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/signature_move_match_stats_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/components/timeouts_health_component.h"
#include "match/model/contexts.h"
#include "match/model/football_court.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/history_context.h"
#include "match/model/history_matcher.h"
#include "match/model/timeout_context.h"
#include "match/model/timeout_matcher.h"
#include "match/rules/i_gameplay_match_server.h"
#include "match/rules/match_end.h"
#include "match/simulation/config/court_terrain_properties.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/systems/add_system.h"

namespace match {

using S = GameStateMatcher;

// The two groups can't overlap, because one excludes EndGame and the other requires it. The ended
// group also asks for Rules, which FinalScore reads. Replays are in neither, so playing one back
// reports nothing.
MatchEndServerSystem::MatchEndServerSystem(Contexts& contexts, core::Ref<IGameplayMatchServer> server,
                                           StuckMatchLimits limits)
    : _contexts(contexts),
      _server(std::move(server)),
      _limits(limits),
      _running(contexts.gameState.GetGroup(
          S::AllOf(S::GameState, S::Score).NoneOf(S::EndGame, S::MatchEndPacketSent, S::Replay))),
      _ended(contexts.gameState.GetGroup(
          S::AllOf(S::GameState, S::EndGame, S::Score, S::Rules).NoneOf(S::MatchEndPacketSent, S::Replay))),
      _players(contexts.game.GetGroup(GameMatcher::Player)),
      _startTimes(contexts.game.GetGroup(GameMatcher::MatchStartTimestamp)),
      _health(contexts.timeout.GetGroup(TimeoutMatcher::TimeoutsHealth)) {}

// Looks at the latest 30 rallies alone. Thirty rallies of 0 or 1 strokes in a row make the match
// idle, whatever came before; a single rally of 2 strokes among them keeps it going until 30 more
// have passed.
static bool IsIdle(const ScoreComponent& score) {
  constexpr size_t kMost = MatchEndServerSystem::kMaxPointsWithoutReturn;
  // Excludes guided matches, which don't record the coach's points and wait as long as the player needs.
  if (score.ScoreHistory.size() < kMost || score.RallyLengths.size() < kMost) return false;
  // The size check above must come first, or end() - kMost would point before the start of the
  // list.
  return std::all_of(score.RallyLengths.end() - kMost, score.RallyLengths.end(),
                     [](int32_t strokes) { return strokes < 2; });
}

void MatchEndServerSystem::Execute() {
  for (GameStateEntity& state : _running)
    if (IsIdle(state.score())) Cancel(state);
  for (GameStateEntity& state : _ended) Report(state);
}

void MatchEndServerSystem::Report(GameStateEntity& state) {
  const ScoreComponent& score = state.score();
  // The upload comes before the stuck check, so a stuck match leaves a replay too. It gets the
  // scores as played, not those capped by FinalScore.
  _server->UploadReplay({true, score.ScoreTeamA, score.ScoreTeamB, state.endGame().Winner});
  if (IsStuck()) return Cancel(state);
  _server->SendMatchEnd(Summarise(state));
  // Without this mark the state would stay in _ended and be reported again in the next step.
  state.isMatchEndPacketSent(true);
}

// Serves both the idle and the stuck case. The mark is set at once, although the message goes out
// later, so the steps in between don't post a second cancel.
void MatchEndServerSystem::Cancel(GameStateEntity& state) {
  state.isMatchEndPacketSent(true);
  // Posted, because the server then destroys the match, which isn't allowed during the match's own step.
  core::DispatchQueue::Post([server = _server] {
    // The lambda holds its own reference to the server and doesn't capture this, so it can run
    // after the system is gone.
    if (server) server->SendMatchCancel();
  });
}

// True if no timer ran for a while, and a player forfeited long after the last action.
bool MatchEndServerSystem::IsStuck() const {
  // Stays 0 when there is no health entity, and with the default limit the match then isn't stuck.
  int32_t unhealthy = 0;
  for (const TimeoutEntity& entity : _health) unhealthy = entity.timeoutsHealth().MaxTicksUnhealthy;
  // The limit itself is still allowed: with the default of 5, it takes 6 steps.
  if (unhealthy <= _limits.TimeoutHealthThreshold) return false;

  using H = HistoryMatcher;
  // Empty means that no such input was found. A tick of 0 couldn't say that, since it may be a
  // real one.
  std::optional<int32_t> firstForfeit, lastAction;
  // The earliest forfeit and the latest action are compared. value_or starts the search with the
  // first tick found.
  for (const HistoryEntity& input : _contexts.history.GetGroup(H::AllOf(H::Clock, H::ForfeitInput)))
    firstForfeit = std::min(firstForfeit.value_or(input.clock().Tick), input.clock().Tick);
  for (const HistoryEntity& input : _contexts.history.GetGroup(H::AllOf(H::Clock).AndAnyOf(
           H::BoosterInput, H::StrokeInput, H::ThrowInput, H::ReceiveBallInput, H::NoStrokeInput)))
    lastAction = std::max(lastAction.value_or(input.clock().Tick), input.clock().Tick);
  // A match that ended by points, with no forfeit in the history, is therefore reported and not
  // cancelled.
  if (!firstForfeit || !lastAction) return false;
  // Ticks become seconds here. With a step of 0.02 s, a last action at tick 200 and a forfeit at
  // tick 1000 give 16 s, which exceeds the default of 15. An action after the forfeit makes the
  // difference negative, so it doesn't count as stuck under that limit.
  return static_cast<float>(*firstForfeit - *lastAction) * _contexts.time.FixedStep >
         _limits.StuckTimeThreshold;
}

// With 7 points to win and no forfeit, a score of 9 becomes 7 and a score of 4 stays.
int32_t FinalScore(const GameStateEntity& state, Team team) {
  const int32_t toWin = state.rules().Rules->PointsToWinGame(), score = state.score().GetTeamScore(team);
  if (state.endGame().Forfeiters.empty()) return std::min(score, toWin);
  // After a forfeit with 7 to win, a winner who had 3 gets 7, and a loser who had 8 gets 6, so the
  // loser can't appear level with the winner.
  return state.endGame().Winner == team ? toWin : std::min(score, toWin - 1);
}

// Needs a state with EndGame, Score and Rules, as the states in _ended are.
MatchEnd MatchEndServerSystem::Summarise(const GameStateEntity& state) const {
  const ScoreComponent& score = state.score();

  // Team A must stay at index 0 and team B at 1, because the football part below fills the teams
  // by index.
  MatchEnd end{.Teams = {{{Team::A, FinalScore(state, Team::A)}, {Team::B, FinalScore(state, Team::B)}}},
               .Forfeiters = state.endGame().Forfeiters};
  if (state.hasFootballRules()) {
    const int32_t worth = state.footballRules().FootballGameplay->GoalScoreMultiplier;
    const FootballGoalsComponent& goals = state.footballGoals();
    // The goal score is worked out from the final score set above, so it follows the cap and any
    // forfeit.
    end.Teams[0].FootballGoals = {goals.GoalsTeamA, goals.GoalScoreTeamA(worth, end.Teams[0].Score)};
    end.Teams[1].FootballGoals = {goals.GoalsTeamB, goals.GoalScoreTeamB(worth, end.Teams[1].Score)};
  }

  for (const GameEntity& player : _players) {
    MatchEnd::PlayerResult& result = end.Players.emplace_back();
    result.Id = player.player().Id;
    // Without a consumable both ids keep the defaults of PlayerResult.
    if (player.hasConsumable()) {
      result.ItemId = player.consumable().ItemId;
      result.PackId = player.consumable().PackId;
    }
    result.Stats = GetMatchStats(player);
    if (player.hasSignatureMoveMatchStats())
      result.SignatureMoveStats = *player.signatureMoveMatchStats().Stats;
  }

  for (const TimeoutEntity& entity : _health) {
    end.MaxTicksUnhealthy = entity.timeoutsHealth().MaxTicksUnhealthy;
    end.MaxUnhealthyGlobalTickBegin = entity.timeoutsHealth().MaxUnhealthyGlobalTickBegin;
  }

  // The duration is real time since the start stamp, not a count of simulated steps.
  end.Report = {
      .ScoreHistory = score.ScoreHistory,
      .ServeHistory = score.ServeHistory,
      .RallyLengths = score.RallyLengths,
      .MatchDuration = static_cast<float>(core::Time::Real() -
                                          _startTimes.Single().matchStartTimestamp().MatchStartedTime),
      .LastStrokeRadialError = score.LastStrokeRadialError,
      .LastStrokeBallScore = score.LastStrokeBallScore,
      .TerrainType =
          state.hasCourtTerrain() ? std::string(core::Name(state.courtTerrain().Properties->Type)) : "",
  };
  return end;
}

// Collects one player's numbers from several entities found by id. A part whose entity or
// component is absent keeps the defaults of IndividualMatchStats, so modes that don't count
// something need no special case.
IndividualMatchStats MatchEndServerSystem::GetMatchStats(const GameEntity& player) const {
  const int32_t id = player.player().Id;
  IndividualMatchStats stats;
  for (const auto& entity : _contexts.gameState.GetEntitiesWithMatchStatsStringSkillsPoints(id)) {
    const MatchStatsStringSkillsPointsComponent& points = entity.matchStatsStringSkillsPoints();
    stats.LongcatchWonRally = points.LongCatch;
    stats.QuickCatchWonRally = points.QuickCatch;
    stats.PowerBuffWonRally = points.PowerBuff;
  }
  for (const auto& entity : _contexts.gameState.GetEntitiesWithMatchStatsWinner(id)) {
    const MatchStatsWinnerComponent& winners = entity.matchStatsWinner();
    stats.ServerWinner = winners.Serve;
    stats.VolleyWinner = winners.Volley;
    stats.BackhandWinner = winners.Backhand;
    stats.ForehandWinner = winners.Forehand;
  }
  for (const auto& entity : _contexts.gameState.GetEntitiesWithMatchStatsInvalidTick(id)) {
    const MatchStatsInvalidTickComponent& ticks = entity.matchStatsInvalidTick();
    stats.ValidInputCount = ticks.ValidInputCount;
    stats.InvalidInputCount = ticks.InvalidInputCount;
    stats.InvalidTickMin = ticks.MinTicksAhead;
    stats.InvalidTickMinClientTick = ticks.MinTicksAheadClientSimulationTick;
    stats.InvalidTickMax = ticks.MaxTicksAhead;
    stats.InvalidTickMaxClientTick = ticks.MaxTicksAheadClientSimulationTick;
    // Guards the division against a count of zero. The casts keep the fraction: a sum of 7 over 2
    // inputs gives 3.5, not 3.
    if (ticks.InvalidInputCount >= 1)
      stats.InvalidTickMean =
          static_cast<float>(ticks.SumTicksAhead) / static_cast<float>(ticks.InvalidInputCount);
    stats.InvalidTickFirstValue = ticks.FirstTicksAhead;
    stats.InvalidTickFirstClientTick = ticks.FirstClientSimulationTick;
    stats.InvalidTickLastValue = ticks.LastTicksAhead;
    stats.InvalidTickLastClientTick = ticks.LastClientSimulationTick;
  }
  if (player.hasStamina()) {
    stats.StaminaBefore = player.stamina().MaxValue;
    stats.StaminaConsumed = player.stamina().ConsumedValue;
  }
  return stats;
}

void RegisterMatchEndServerSystem(SystemRegistry& registry) {
  AddSystem<MatchEndServerSystem>(registry, [](MatchBuild& build) {
    // The limits are optional and fall back to the defaults of StuckMatchLimits.
    const auto limits = build.Services.Find<StuckMatchLimits>();
    return std::make_shared<MatchEndServerSystem>(build.Contexts, build.Services.Get<IGameplayMatchServer>(),
                                                  limits ? *limits : StuckMatchLimits());
  });
}

}  // namespace match
