/*
 * Checks what the server receives when a match ends by forfeit, by score, by cancellation or as a
 * replay. The tests set up scores, statistics or input history, bring about the end, and read the
 * calls and data that the match's server object has kept. Two scores leave the match: the recorded
 * one is the real score, while the one in the end report is adjusted to the points needed to win.
 */
#include "engine/core/dispatch_queue.h"
#include "match/model/components/consumable_component.h"
#include "match/model/components/end_game_component.h"
#include "match/model/components/football_goals_component.h"
#include "match/model/components/football_rules_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/football_court.h"
#include "match/model/history_context.h"
#include "match/rules/replay_divergence_stats.h"
#include "match/rules/rules_match.h"

namespace match::testing {
namespace {

// The input is handled in the step made here, so the tick must be the player's clock before the
// call.
void Forfeit(RulesMatch& match, int32_t player, int32_t tick) {
  match.Input().AddForfeitInput(tick, player);
  match.Step();
}

TEST(MatchEnd, AForfeitGivesTheOtherTeamThePointsToWin) {
  RulesMatch match;
  match.one.AddConsumable("string", "pack");
  match.gameState.score().ScoreTeamA = 1;
  match.gameState.score().ScoreTeamB = 2;
  match.contexts.gameState.CreateEntity().AddMatchStatsWinner(1, 4, 3, 2, 1);
  match.contexts.gameState.CreateEntity().AddMatchStatsInvalidTick(2, 9, 2, 0, 0, 0, 0, 7, 0, 0, 0, 0);
  match.Step(20);
  // The duration in the report follows this frame time: 1.5 s, whatever the 20 steps above amount
  // to.
  core::Frame::Step(1.5);

  Forfeit(match, 2, match.two.clock().Tick + 1);  // ignored: for a later tick
  ASSERT_FALSE(match.gameState.hasEndGame());
  Forfeit(match, 2, match.two.clock().Tick);
  Forfeit(match, 1, match.one.clock().Tick);  // too late

  ASSERT_EQ(match.server->Calls, "start replay end ");
  EXPECT_EQ(match.server->Recorded.scoreTeamA, 1);
  EXPECT_EQ(match.server->Recorded.winner, Team::A);
  const MatchEnd& end = match.server->End;
  // The report lifts the winner from 1 to the 5 points needed and leaves the loser's 2, while the
  // recorded score above stays at 1.
  EXPECT_EQ(end.Teams[0].Score, 5);
  EXPECT_EQ(end.Teams[1].Score, 2);
  EXPECT_EQ(end.Forfeiters, std::vector<int32_t>{2});
  ASSERT_EQ(end.Players.size(), 2u);
  EXPECT_EQ(end.Players[0].ItemId, "string");
  EXPECT_EQ(end.Players[0].Stats.BackhandWinner, 1);
  EXPECT_EQ(end.Players[1].ItemId, "");  // played without a string
  // 7 / 2 from the statistics added above.
  EXPECT_EQ(end.Players[1].Stats.InvalidTickMean, 3.5f);
  EXPECT_EQ(end.Report.MatchDuration, 1.5f);
}

// Five points win these matches.
TEST(MatchEnd, AnAdvantageIsNoPointOfTheResult) {
  const struct {
    int32_t a, b;
    std::vector<int32_t> forfeiters;
    int32_t resultA, resultB;
  } cases[] = {{6, 4, {}, 5, 4}, {4, 5, {2}, 5, 4}, {3, 5, {1}, 3, 5}};
  // At 6-4 the winner is cut to 5. At 4-5 with player 2 forfeiting, A is lifted to 5 and B loses
  // its advantage. At 3-5 nothing needs to change.
  for (const auto& [a, b, forfeiters, resultA, resultB] : cases) {
    RulesMatch match;
    match.gameState.score().ScoreTeamA = a;
    match.gameState.score().ScoreTeamB = b;
    match.gameState.AddEndGame(resultA > resultB ? Team::A : Team::B, forfeiters);
    match.Step(2);
    EXPECT_EQ(match.server->End.Teams[0].Score, resultA);
    EXPECT_EQ(match.server->End.Teams[1].Score, resultB);
    EXPECT_EQ(match.server->Recorded.scoreTeamA, a) << "replays are compared with the real score";
  }
}

// Otherwise statistics would say that more points came from goals than there were.
TEST(MatchEnd, GoalsAreWorthNoMoreThanTheResult) {
  RulesMatch match;
  match.gameState.AddFootballRules(std::make_shared<FootballGameplay>(FootballGameplay{2}), nullptr);
  match.gameState.AddFootballGoals(3, 1);
  match.gameState.score().ScoreTeamA = 6;
  match.gameState.score().ScoreTeamB = 4;
  match.gameState.AddEndGame(Team::A, {});
  match.Step(2);
  // 3 goals at 2 points make 6, which is cut to the result of 5; the other team's single goal
  // keeps its 2.
  EXPECT_EQ(match.server->End.Teams[0].FootballGoals->GoalsScore, 5);
  EXPECT_EQ(match.server->End.Teams[1].FootballGoals->GoalsScore, 2);
}

TEST(MatchEnd, AMatchThatGotStuckIsCancelled) {
  const struct {
    int32_t lastAction, forfeit, unhealthy;
    std::string calls;
  } cases[] = {
      // 300 ticks (15 s) between the last action and the forfeit are still allowed.
      {100, 401, 6, "start replay cancel "}, {100, 400, 6, "start replay end "},
      {100, 401, 5, "start replay end "},    {500, 400, 6, "start replay end "},
      {100, -1, 6, "start replay end "},  // nobody forfeited
  };
  // Cancelling takes both a forfeit more than 300 ticks after the last action (401 - 100 = 301)
  // and a count of 6 here; 5 is too few. An action later than the forfeit, as in 500 and 400,
  // rules it out.
  for (const auto& [lastAction, forfeit, unhealthy, calls] : cases) {
    RulesMatch match;
    match.contexts.timeout.CreateEntity().AddTimeoutsHealth(0, 0, unhealthy, 0);
    const auto record = [&](int32_t tick) -> HistoryEntity& {
      HistoryEntity& input = match.contexts.history.CreateEntity();
      input.AddClock(tick);
      return input;
    };
    // An older action that must not be the one measured from: 400 - 50 = 350 would cancel the
    // second case.
    record(50).AddStrokeInput(0, 1, {1, {}, {}, 0, {}, 0, 0, 0, 0, 0});
    record(lastAction).AddThrowInput(0, 1);
    // If this counted, the first case would have a gap of just 401 - 300 = 101 and would not be
    // cancelled.
    record(lastAction + 200).AddMoveInput(0, 1, {});  // running about isn't an action
    if (forfeit >= 0) record(forfeit).AddForfeitInput(0, 1);
    match.gameState.AddEndGame(Team::A, {});
    // The server destroys the match when it is cancelled.
    match.Step(2);
    // The cancel call waits in this queue, whereas the end call is made during the steps.
    core::DispatchQueue::Run();
    EXPECT_EQ(match.server->Calls, calls) << lastAction << " " << forfeit << " " << unhealthy;
  }
}

TEST(MatchEnd, AReplayEndsAsItWasRecorded) {
  // The given outcome, 3-5 for B, contradicts the state set below and must replace both its score
  // and its winner. A replay is neither recorded again nor reported as an ordinary end.
  RulesMatch match(kServerRules, std::make_shared<ReplayOutcome>(ReplayOutcome{true, 3, 5, Team::B}));
  match.gameState.isReplay(true);
  match.gameState.score().ScoreTeamA = 5;
  match.gameState.AddEndGame(Team::A, {});
  match.Step(2);
  EXPECT_EQ(match.server->Calls, "start replay-end ");
  EXPECT_EQ(match.Score(), "3-5");
  EXPECT_EQ(match.gameState.endGame().Winner, Team::B);
}

}  // namespace
}  // namespace match::testing
