/*
 * Steps matches whose players mostly stand idle and checks when rallies, faults, points and the
 * end come and how the score moves. Most tests skip the play: they put a point on the game state
 * and step until the next rally or the end of the match. Cancelling reaches the server through the
 * dispatch queue, so a test has to run that queue itself to see the call.
 */
#include "engine/core/dispatch_queue.h"
#include "match/model/components/end_game_component.h"
#include "match/model/components/football_goals_component.h"
#include "match/model/components/football_rules_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/retry_serve_component.h"
#include "match/model/components/scored_component.h"
#include "match/model/components/start_rally_component.h"
#include "match/model/football_court.h"
#include "match/rules/rules_match.h"

namespace match::testing {
namespace {

// The empty string stands for a step in which none of these is present; a starting rally takes
// precedence over the rest.
std::string What(const GameStateEntity& state) {
  if (state.hasStartRally()) return "rally of " + std::to_string(state.startRally().ServerId);
  if (state.hasRetryServe()) return "retry " + std::to_string(state.retryServe().TimesTried);
  if (state.hasPoint()) return state.point().ScoringTeam == Team::A ? "point A" : "point B";
  if (state.isFault()) return "fault";
  return "";
}

TEST(GameFlow, WhoeverDoesntServeLosesThePoint) {
  RulesMatch match;
  std::string course, last;
  while (match.StepsTaken < 490) {
    match.Step();
    const std::string now = What(match.gameState);
    // A state that lasts several steps is noted at its first one. That gives 200 steps for each
    // try to serve (1 to 201, 241 to 441) and 40 after a fault or a point.
    if (!now.empty() && now != last) course += std::to_string(match.StepsTaken) + ": " + now + "\n";
    last = now;
  }
  EXPECT_EQ(course,
            "1: rally of 2\n"
            "201: fault\n"
            "241: retry 1\n"
            "441: point A\n"
            "481: rally of 1\n");
  EXPECT_EQ(match.Score(), "1-0");
  EXPECT_EQ(match.gameState.rallyCounter().Rally, 2);
  EXPECT_EQ(match.gameState.rallyCounter().OfficialRally, 1);
}

TEST(GameFlow, IdlePlayersServeInTurnUntilTheirMatchIsCancelled) {
  RulesMatch match;
  std::string servers;
  while (match.gameState.score().RallyLengths.size() < 30) {
    match.Step();
    if (match.gameState.hasStartRally()) servers += std::to_string(match.gameState.startRally().ServerId);
    ASSERT_FALSE(match.gameState.hasEndGame());
  }
  // After the first rally the players serve twice in a row. As the server loses each time, the
  // score runs 1-0, 1-1, 1-2, 2-2, 3-2, 3-3, 3-4: nobody gets two points ahead, so the match can
  // go on for 30 rallies.
  EXPECT_EQ(servers.substr(0, 7), "2112211");
  match.Step(100);
  EXPECT_EQ(match.server->Calls, "start ");  // the match doesn't call the server from inside a step
  core::DispatchQueue::Run();
  // More steps and a second run of the queue must not cancel the match again.
  match.Step(100);
  core::DispatchQueue::Run();
  EXPECT_EQ(match.server->Calls, "start cancel ");
}

TEST(GameFlow, DeuceTakesTwoPointsInARow) {
  RulesMatch match;
  match.gameState.score().ScoreTeamA = match.gameState.score().ScoreTeamB = 4;
  match.Step();
  std::string scores;
  for (const Team winner : {Team::A, Team::B, Team::A, Team::A}) {
    match.gameState.AddPoint(winner, false);
    match.StepUntil([](const auto& state) { return state.hasStartRally() || state.hasEndGame(); });
    scores += match.Score() + " ";
  }
  // Losing an advantage takes the leader's point away, so 5-4 becomes 4-4 and not 5-5. The match
  // ends at 6-4, with a lead of two.
  EXPECT_EQ(scores, "5-4 4-4 5-4 6-4 ");
  ASSERT_TRUE(match.gameState.hasEndGame());
  EXPECT_EQ(match.gameState.endGame().Winner, Team::A);
  EXPECT_EQ(match.server->Calls, "start replay end ");
}

TEST(GameFlow, AGoalCountsMoreThanAPoint) {
  const struct {
    int32_t a, b;
    std::string score;
    // A goal counts two points. At 4-5, the first only takes away B's lead, so the match goes on.
  } cases[] = {{0, 0, "2-0"}, {4, 4, "6-4"}, {4, 5, "5-4"}};
  for (const auto& [a, b, score] : cases) {
    RulesMatch match;
    match.gameState.isStartGame(false);
    match.gameState.AddFootballRules(std::make_shared<FootballGameplay>(FootballGameplay{2}), nullptr);
    match.gameState.AddFootballGoals(0, 0);
    match.gameState.score().ScoreTeamA = a;
    match.gameState.score().ScoreTeamB = b;
    // The second argument marks the point as a goal; with FootballGameplay{2} it moves the score
    // by two.
    match.gameState.AddPoint(Team::A, true);
    match.StepUntil([](const auto& state) { return state.hasStartRally() || state.hasEndGame(); });
    EXPECT_EQ(match.Score(), score);
    EXPECT_EQ(match.gameState.footballGoals().GoalsTeamA, 1);
    EXPECT_EQ(match.gameState.hasEndGame(), score == "6-4");
  }
}

TEST(GameFlow, ABallCloseToALineTakesALongerReview) {
  for (const bool isClose : {false, true}) {
    RulesMatch match;
    match.gameState.isStartGame(false);
    match.ball.isCloseToLine(isClose);
    match.gameState.AddPoint(Team::A, false);
    match.StepUntil([](const auto& state) { return state.hasStartRally(); });
    // One step takes up the point, the review lasts 16 or 32, and 24 more pass before the next
    // rally: 41 or 57 in all.
    EXPECT_EQ(match.StepsTaken, 1 + (isClose ? 32 : 16) + 24);
  }
}

TEST(GameFlow, AnAceIsWonBeforeTheOtherPlayerStrikes) {
  for (const int32_t returned : {0, 1}) {
    RulesMatch match;
    match.gameState.isStartGame(false);
    match.one.AddScored(false);  // has won the last point
    // The stroke counts are set by hand: player 2 has struck once, and the point is an ace just
    // when player 1 has 0 strokes.
    match.one.rallyPlayerStrokeCounter().count = returned;
    match.two.rallyPlayerStrokeCounter().count = 1;
    match.gameState.AddPoint(Team::B, false);
    match.StepUntil([](const auto& state) { return state.hasStartRally(); });
    EXPECT_FALSE(match.one.hasScored());
    ASSERT_TRUE(match.two.hasScored());
    EXPECT_EQ(match.two.scored().Ace, returned == 0);
  }
}

TEST(GameFlow, AGuidedMatchBeginsWhenItsGuideSaysSo) {
  RulesMatch match;
  match.gameState.isStartWithoutRally(true);
  match.Step(5);
  EXPECT_FALSE(match.gameState.hasStartRally() || match.two.hasServer());
  match.gameState.isDelayedStartRally(true);
  match.Step();
  EXPECT_TRUE(match.gameState.hasStartRally() && match.two.hasServer());
  // The start of the rally is visible for a single step, so it must be gone after this one.
  match.Step();
  EXPECT_FALSE(match.gameState.hasStartRally());
}

}  // namespace
}  // namespace match::testing
