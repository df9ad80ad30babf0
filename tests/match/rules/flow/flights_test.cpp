/*
 * Checks how a flight that runs out becomes a point, a let or a fault, and what later steps make
 * of that decision. The helpers put timeouts, flags and velocities into a RulesMatch by hand; the
 * tests step it and mostly read the outcome as a word from the game state. Starting a rally clears
 * the timeouts and the ball's flight, so several tests switch off the opening rally first.
 */
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/match_stats_string_skills_points_component.h"
#include "match/model/components/match_stats_winner_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/score_component.h"
#include "match/model/components/server_component.h"
#include "match/model/game_state_matcher.h"
#include "match/model/timeout_matcher.h"
#include "match/rules/rules_match.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match::testing {
namespace {

std::string Decision(const GameStateEntity& state) {
  if (state.isLet()) return "let";
  if (state.isFault()) return "fault";
  if (!state.hasPoint()) return "none";
  return state.point().ScoringTeam == Team::A ? "point A" : "point B";
}

// The ball touches the cord and falls over.
void MakeLet(FlightStateComponent& flight) {
  // Forward speed stays at 20 while the upward speed climbs. The first velocity that IsLet accepts
  // stays in the component, so nothing has to be returned.
  for (float up = 0; up < 10; up += 0.01f) {
    flight.SetInitialVelocity({0, up, 20});
    if (flight.IsLet()) return;
  }
  // FAIL leaves just this helper, so a calling test runs on with the last velocity tried.
  FAIL() << "no flight touches the cord";
}

// The timer of 1 ends the flight in the next step. Callers set the service, landing and trajectory
// flags through the returned reference before they step.
TimeoutEntity& EndOfFlight(RulesMatch& match, int32_t owner) {
  TimeoutEntity& flight = match.contexts.timeout.CreateEntity();
  flight.AddFlightTimeout(1, 1);
  flight.AddFixedTimer(1);
  flight.CopyComponent(TimeoutComponentsLookup::FlightState, match.ball, GameComponentsLookup::FlightState);
  flight.AddOwner(owner);
  flight.isInGame(true);
  flight.isDecisive(true);
  flight.isDestroyWhenExpired(true);
  return flight;
}

// Applies a stroke in the next step.
void Strike(RulesMatch& match, int32_t striker) {
  TimeoutEntity& stroke = match.contexts.timeout.CreateEntity();
  stroke.AddStrokeDelay(striker, 1, 0, 1);
  stroke.AddFixedTimer(1);
  stroke.isDestroyWhenExpired(true);
  match.ball.isInGame(true);
  match.ball.isLandInbounds(true);
}

TEST(Flights, DecideAPointByWhereTheyLand) {
  const struct {
    bool service, in, let;
    int32_t faults;
    std::string decision;
  } cases[] = {
      {false, true, false, 0, "point B"}, {false, false, false, 0, "point A"},
      {true, true, false, 0, "point B"},  {true, true, true, 0, "let"},
      {true, true, true, 1, "let"},       {true, false, true, 0, "fault"},
      {true, false, false, 0, "fault"},   {true, false, false, 1, "point A"},
      {false, true, true, 0, "point B"},
  };
  // Player 2 of team B serves and owns the deciding flight. A serve that is out is a fault after 0
  // earlier faults and a point for A after 1. The cord matters just for a serve that lands in: the
  // row with a serve out expects a fault, and the rally row expects point B.
  for (const auto& [service, in, let, faults, decision] : cases) {
    RulesMatch match;
    match.gameState.isStartGame(false);
    match.two.AddServer(faults);
    match.gameState.AddServe(2, 100);
    match.gameState.AddFixedTimer(100);
    if (let) MakeLet(match.ball.flightState());
    match.gameState.score().CurrentRallyLength = 1;
    // The flight that ends first decides, even if two end in the same step.
    TimeoutEntity& flight = EndOfFlight(match, 2);
    flight.isService(service);
    flight.isLandInbounds(in);
    flight.isValidTrajectory(in);
    EndOfFlight(match, 1).isValidTrajectory(!in);
    match.Step();
    EXPECT_EQ(Decision(match.gameState), decision) << service << in << let << faults;
    EXPECT_FALSE(match.gameState.hasServe());
    EXPECT_EQ(match.gameState.score().CurrentRallyLength, decision == "fault" ? 0 : 1);
  }
}

TEST(Flights, OfTheLastRallyDecideNothingInTheNext) {
  RulesMatch match;
  // The opening rally, this flight's end and the stroke all fall into the one step below. The new
  // rally must win: both timeouts vanish without a decision.
  EndOfFlight(match, 1);
  Strike(match, 1);
  match.Step();
  ASSERT_TRUE(match.gameState.hasStartRally());
  EXPECT_EQ(Decision(match.gameState), "none");
  EXPECT_TRUE(match.gameState.hasServe());
  EXPECT_EQ(match.contexts.timeout.Count(), 0u);
}

TEST(Flights, ARetriedServeKeepsItsTriesAfterALet) {
  RulesMatch match;
  match.Step();
  const auto triesAfter = [&](ecs::Holding<GameStateEntity> decision) {
    match.gameState.RemoveServe();  // the serve was struck in time
    match.gameState.RemoveFixedTimer();
    match.gameState.SetFlag(decision.component, true);
    match.StepUntil([](const auto& state) { return state.hasRetryServe(); });
    return match.two.server().TimesTried;
  };
  // The calls share one match, so their order counts: a let keeps 0, a fault makes it 1, and the
  // next let must leave that 1 alone.
  EXPECT_EQ(triesAfter(GameStateMatcher::Let), 0);
  EXPECT_EQ(triesAfter(GameStateMatcher::Fault), 1);
  EXPECT_EQ(triesAfter(GameStateMatcher::Let), 1);
  // Without this flag a second fault would give a point, as in the first test's table, and no
  // retry would come.
  match.two.isRetryServeIndefinetely(true);
  EXPECT_EQ(triesAfter(GameStateMatcher::Fault), 1);
}

TEST(Flights, WithoutAPlannedReturnTheyDecideWhenTheBallIsOut) {
  RulesMatch match;
  const FlightStateComponent& flight = match.ball.flightState();
  const int32_t duration = core::SecondsToTicks(flight.Trajectory().TimeTillBallOutOfGame(), 0.05f);
  match.gameState.isStartGame(false);
  Strike(match, 1);
  match.Step(2);
  InputEntity& receive = match.Input();
  receive.AddPreReceiveBallInput({0, 2, 1});
  receive.isApproved(true);
  // The stroke takes one step to apply, so after 2 + (duration - 2) steps the flight still has one
  // tick left. The receive input causes no delay, as no stroke contact is planned.
  match.Step(duration - 2);
  EXPECT_EQ(Decision(match.gameState), "none");
  match.Step();
  EXPECT_EQ(Decision(match.gameState), "point A");
}

TEST(Flights, WaitForThePlannedReturnHoweverOftenItIsAnnounced) {
  RulesMatch match;
  match.gameState.isStartGame(false);
  const int32_t contact = 20;
  Strike(match, 1);
  match.Step();
  match.ball.AddStrokeContact(contact, 0, {}, StrokeType::Forehand, {}, false);
  // The server waits 1.2 s (24 ticks) after the contact: 0.7 s for latency, and 0.5 s as the stroke's
  // tolerance.
  const int32_t overdue = contact + 24;
  // overdue is 20 + 24 = 44. The check precedes the step, so the timeout must be absent after 43
  // steps and present after the 44th, without being postponed or doubled by repeated receive
  // inputs.
  for (int32_t step = 1; step <= overdue; ++step) {
    ASSERT_EQ(match.contexts.timeout.GetGroup(TimeoutMatcher::Decisive).Count(), 0u) << step;
    if (step <= 10) {
      InputEntity& receive = match.Input();
      receive.AddPreReceiveBallInput({0, 2, 1});
      receive.isApproved(true);
    }
    match.Step();
  }
  EXPECT_EQ(match.contexts.timeout.GetGroup(TimeoutMatcher::Decisive).Count(), 1u);
  match.StepUntil([](const auto& state) { return state.hasPoint(); });
  EXPECT_EQ(Decision(match.gameState), "point A");
}

TEST(Statistics, CountTheRalliesThatAStringSkillHelpedToWin) {
  RulesMatch match;
  GameStateEntity& stats = match.contexts.gameState.CreateEntity();
  stats.AddMatchStatsStringSkillsPoints(2, 0, 0, 0);
  stats.AddMatchStatsWinner(2, 0, 0, 0, 0);
  const uint32_t flight = GameComponentsLookup::FlightState;
  // Rally setup takes the flight state off the ball, so this entity keeps one to restore from.
  GameEntity& spare = match.contexts.game.CreateEntity();
  spare.CopyComponent(flight, match.ball, flight);

  const auto rally = [&](bool isHelped, bool isWon) {
    match.StepUntil([](const auto& state) { return state.hasStartRally(); });
    match.Step();
    match.ball.CopyComponent(flight, spare, flight);
    match.ball.AddOwner(2);
    // Must come after the rally has begun, because its setup removes a quick catch.
    if (isHelped) match.two.AddQuickCatch(1);
    for (int32_t strokes = 0; strokes < 2; ++strokes) {
      Strike(match, 2);
      match.Step();
    }
    EndOfFlight(match, 2).isValidTrajectory(isWon);
    match.Step();
    return stats.matchStatsStringSkillsPoints().QuickCatch;
  };
  // The count needs both: a helped loss and an unhelped win leave it at 0. The forehand wins below
  // include the unhelped one.
  EXPECT_EQ(rally(true, false), 0);
  EXPECT_EQ(rally(false, true), 0);
  EXPECT_EQ(rally(true, true), 1);
  EXPECT_EQ(stats.matchStatsWinner().Forehand, 2);
}

}  // namespace
}  // namespace match::testing
