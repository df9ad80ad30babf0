/*
 * Checks the local game state that a client keeps for display beside the game state it simulates.
 * ClientGameStateSystems fill it from three sources: the server's state, the client's own
 * prediction, and the flight of the ball when that already settles the point. ClientMatch marks
 * the local entity and holds one remote entity through which Receive delivers a server state for a
 * single step. The last test stands apart and covers the counter of points shown at a level score.
 */
#include "match/model/components/deuce_counter_component.h"
#include "match/model/components/end_game_component.h"
#include "match/model/components/game_state_remote_state_component.h"
#include "match/model/components/point_component.h"
#include "match/model/components/retry_serve_component.h"
#include "match/model/components/serve_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/rules/flow/client_game_state_systems.h"
#include "match/rules/rules_match.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

namespace match::testing {
namespace {

class ClientMatch : public RulesMatch {
 public:
  ClientMatch() : RulesMatch({"ClientGameStateSystems"}) {
    local.isLocalGameState(true);
    // Everything starts out off, zero or without a team, so a test names just the fields it is
    // about.
    remote.AddGameStateRemoteState(0, false, 0, 0, false, Team::None, false, false, false, false, false,
                                   false, false, Team::None, {}, 0, 0, false, false, 0, 0, 0, 0, false, 0,
                                   false);
  }
  // The server's state arrives in the next step.
  void Receive(const std::function<void(GameStateRemoteStateComponent&)>& change) {
    // The change is applied to the state left by the previous call, so earlier values stay unless
    // the test resets them with state = {}.
    change(remote.gameStateRemoteState());
    remote.isProcessed(true);
    Step();
    // The flag is lowered after one step, so later steps don't take the old state for a new
    // arrival.
    remote.isProcessed(false);
  }

  GameStateEntity& local = contexts.gameState.CreateEntity();
  RemoteStateEntity& remote = contexts.remoteState.CreateEntity();
};

TEST(ClientGameState, FollowsTheServer) {
  ClientMatch match;
  match.Receive([](auto& state) {
    state.Serve = state.GameEnded = true;
    state.ServeServerId = 2;
    state.ServeDuration = 200;
    state.ForfeitIds = {1};
  });
  EXPECT_EQ(match.local.serve().TicksDuration, 200);
  EXPECT_EQ(match.local.endGame().Forfeiters, std::vector<int32_t>{1});

  match.Receive([](auto& state) {
    // The reset drops Serve and GameEnded, and the local state has to lose both components in
    // response.
    state = {};
    state.Let = state.RetryServe = true;
    state.ServingTimesTried = 1;
  });
  // A let that comes with a retried serve is kept as IsLet of the retry and isn't shown as a let
  // of its own.
  EXPECT_FALSE(match.local.hasServe() || match.local.hasEndGame() || match.local.isLet());
  EXPECT_EQ(match.local.retryServe().TimesTried, 1);
  EXPECT_TRUE(match.local.retryServe().IsLet);
}

TEST(ClientGameState, FollowsItsOwnPrediction) {
  ClientMatch match;
  match.gameState.isNoReview(true);
  match.gameState.isFault(true);
  match.Step();
  EXPECT_TRUE(match.local.isNoReview() && match.local.isFault());
  // Dropping one predicted flag must clear its copy and leave the other alone, so the local state
  // follows in both directions.
  match.gameState.isFault(false);
  match.Step();
  EXPECT_TRUE(match.local.isNoReview() && !match.local.isFault());
}

TEST(ClientGameState, CanFollowAServeThatIsTriedAgain) {
  ClientMatch match;
  // The system is executed by hand and not through Step, so its effect is seen apart from the rest
  // of the feature.
  ClientRetryServeSystem mirror(match.contexts);
  match.gameState.ReplaceRetryServe(1, false);
  mirror.Execute();
  ASSERT_TRUE(match.local.hasRetryServe());
  EXPECT_EQ(match.local.retryServe().TimesTried, 1);
  match.gameState.RemoveRetryServe();
  mirror.Execute();
  EXPECT_FALSE(match.local.hasRetryServe());
}

// Player 1 strikes from the negative half; the client's own player 2 receives.
TEST(ClientGameState, ShowsThePointAsSoonAsTheFlightLeavesNoDoubt) {
  enum Contact { kNone, kPlanned, kMissed };
  // Before the bounce, a ball that will land in is a point for A if the receiver stands at z 1
  // without a contact, or has missed. After one bounce a planned contact keeps the rally open,
  // after two it no longer helps. A ball that goes out settles nothing until it has bounced. Then
  // it is a point for B in a rally, a fault on a serve with no earlier fault, and a point for B
  // with one.
  const struct {
    bool in;
    int32_t bounces;
    float receiverZ;
    Contact contact;
    int32_t faults;  // -1: a rally
    std::string shown;
  } cases[] = {
      {true, 0, 11, kNone, -1, "none"},        {true, 0, 1, kNone, -1, "point A"},
      {true, 0, 1, kPlanned, -1, "none"},      {true, 0, 11, kMissed, -1, "point A"},
      {true, 1, 11, kNone, -1, "point A"},     {true, 1, 11, kPlanned, -1, "none"},
      {true, 2, 11, kPlanned, -1, "point A"},  {false, 0, 11, kNone, -1, "none"},
      {false, 1, 11, kPlanned, -1, "point B"}, {false, 1, 11, kNone, 0, "fault"},
      {false, 1, 11, kNone, 1, "point B"},
  };
  for (const auto& c : cases) {
    ClientMatch match;
    const NewRudaraBallTrajectory& flight = match.ball.flightState().Trajectory();
    // With no bounces the time lies 0.1 before the first one, otherwise 0.01 after the bounce
    // asked for, so the count of bounces is certain.
    const float time =
        c.bounces == 0 ? flight.TimeTillNthBounce(1) - 0.1f : flight.TimeTillNthBounce(c.bounces) + 0.01f;
    match.ball.AddWarpedParametricTime(0, time, 0, 0, 0);
    match.ball.AddExpectedReceiver(2);
    match.ball.isValidTrajectory(c.in);
    match.two.AddReceiver(1);
    match.two.isLocalPlayer(true);
    match.two.ReplacePosition({0, 0, c.receiverZ});
    // A missed stroke has a contact as well, and the flag set below is what tells it from a
    // planned one.
    if (c.contact != kNone) match.two.AddStrokeContact(0, 0, {}, StrokeType::Forehand, {}, false);
    match.two.isMissedStroke(c.contact == kMissed);
    // A count of -1 leaves player 1 without the server component, which makes the case a rally.
    if (c.faults >= 0) match.one.AddServer(c.faults);
    match.Step();
    const std::string shown = match.local.isFault()                        ? "fault"
                              : !match.local.hasPoint()                    ? "none"
                              : match.local.point().ScoringTeam == Team::A ? "point A"
                                                                           : "point B";
    EXPECT_EQ(shown, c.shown) << c.in << c.bounces << c.contact << c.faults << " at " << c.receiverZ;
  }
}

TEST(DeuceCounter, CountsHowLongAPointWasShownAtALevelScoreNearTheEnd) {
  RulesMatch match({"DeuceCounterSystems"});
  GameEntity& counter = match.contexts.game.CreateEntity();
  counter.AddDeuceCounter(0);
  match.gameState.AddPoint(Team::A, false);
  match.Step();
  // The point is shown, but the score isn't level near the end yet, so nothing is counted.
  EXPECT_EQ(counter.deuceCounter().Count, 0);
  match.gameState.score().ScoreTeamA = match.gameState.score().ScoreTeamB = 3;  // both need 2 more of 5
  match.Step(4);
  // The counter grows by one per step while the point is shown, so one point gives 4 after four
  // steps.
  EXPECT_EQ(counter.deuceCounter().Count, 4);
  match.gameState.RemovePoint();
  match.gameState.AddStartRally(1);
  match.Step();
  // Once the point is gone and a new rally starts, counting begins at 0 again.
  EXPECT_EQ(counter.deuceCounter().Count, 0);
}

}  // namespace
}  // namespace match::testing
