/*
 * Tests how the server judges the inputs of clients before the simulation uses them. A test puts
 * the match into a situation, creates inputs as entities and runs InputServerSystem alone. The
 * verdict then shows in the input context, where accepted inputs are marked as approved, and in
 * the log. Besides the rules of play, the tests cover ticks that a client can't have reached yet
 * and the limits on boosters.
 */
#include "match/model/components/booster_input_component.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/forfeit_input_component.h"
#include "match/model/components/match_stats_invalid_tick_component.h"
#include "match/model/components/move_input_component.h"
#include "match/model/components/no_stroke_input_component.h"
#include "match/model/components/pre_identity_input_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/stroke_input_component.h"
#include "match/model/components/throw_input_component.h"
#include "match/model/components/time_to_opponent_strike_input_component.h"
#include "match/netcode/server/netcode_match.h"
#include "match/simulation/config/i_metagame_boosters_config.h"

using namespace match;
using namespace match::testing;
using I = InputMatcher;

namespace {

// The tick of usual inputs, and the latest tick that an honest client can have reached after 50 steps.
constexpr int32_t kTick = 45, kLatestTick = 62;

// Runs InputServerSystem and nothing else, so what a test finds afterwards was put there by the
// test itself or by that system.
struct Judge : NetcodeMatch {
  explicit Judge(ServerInputConfig config = {}) : NetcodeMatch({"InputServerSystem"}, std::move(config)) {}

  // A flight that may be struck.
  void AddFlight() {
    // Both parts matter to the cases below: the timeout for the flight and the mark that it may be
    // struck. Without such an entity a stroke is rejected.
    TimeoutEntity& flight = contexts.timeout.CreateEntity();
    flight.AddFlightTimeout(1, 100);
    flight.isStrokable(true);
  }
  // Adds a stroke of player 1. The tick is the only part that the tests vary.
  void AddStroke(int32_t tick) {
    contexts.input.CreateEntity().AddPreStrokeInput({tick, 1, {1, {}, {}, 1, {}, 1, 1, 1, 1, 1}});
  }
  // The base class creates one such entity per player; this is the one of player 1, who sends the
  // strokes.
  const MatchStatsInvalidTickComponent& Stats() {
    return contexts.gameState.GetEntitiesWithMatchStatsInvalidTick(1).Single().matchStatsInvalidTick();
  }
};

}  // namespace

// Each case combines one input of player 1 with a list of changes to the match. Many come in pairs
// that differ in a single change, so a failure points to the rule that broke.
TEST(InputServer, ApprovesWhatMakesSenseAtThisPoint) {
  using Change = std::function<void(Judge&)>;
  const Change move = [](Judge& match) {
    match.contexts.input.CreateEntity().AddPreMoveInput({kTick, 1, {}});
  };
  const Change stroke = [](Judge& match) { match.AddStroke(kTick); };
  const Change noStroke = [](Judge& match) {
    match.contexts.input.CreateEntity().AddPreNoStrokeInput({kTick, 1});
  };
  const Change toss = [](Judge& match) { match.contexts.input.CreateEntity().AddPreThrowInput({kTick, 1}); };
  // Gives the ball to player 2 first, so that player 1 is receiving an opponent's ball.
  const Change receive = [](Judge& match) {
    match.ball.ReplaceOwner(2);
    match.contexts.input.CreateEntity().AddPreReceiveBallInput({kTick, 1, 1});
  };
  const Change time = [](Judge& match) {
    match.contexts.input.CreateEntity().AddPreTimeToOpponentStrikeInput({kTick, 1, 0.5f});
  };
  const Change forfeit = [](Judge& match) {
    match.contexts.input.CreateEntity().AddPreForfeitInput({kTick, 1});
  };

  const Change receiving = [](Judge& match) { match.one.AddReceiver(1); };
  const Change flight = [](Judge& match) { match.AddFlight(); };
  // Places the contact a number of ticks after the input's own tick. The limit lies between 3 and
  // 4: with the input at 45, a contact at 48 is close enough and one at 49 isn't.
  const auto contactIn = [](int32_t ticks) {
    return [ticks](Judge& match) {
      match.one.AddStrokeContact(ticks, kTick + ticks, {}, StrokeType::Forehand, {}, false);
    };
  };
  const Change locked = [](Judge& match) { match.one.isLockedMovement(true); };
  const Change opponentServes = [](Judge& match) {
    match.two.AddServer(0);
    match.gameState.AddServe(2, 100);
    match.gameState.AddFixedTimer(100);
  };
  const Change serving = [](Judge& match) {
    match.one.AddServer(0);
    match.gameState.AddServe(1, 100);
    match.gameState.AddFixedTimer(100);
  };
  // Receiving is accepted only while such a timeout exists; the case without it is the one that
  // comes too late.
  const Change expected = [](Judge& match) {
    match.contexts.timeout.CreateEntity().AddReceivePositionTimeout(1, Team::A, 14);
  };
  const Change tossed = [](Judge& match) { match.ball.AddServing(1); };
  // A running stroke lifts the movement lock for a move, as the case with both changes shows.
  const Change busy = [](Judge& match) {
    match.one.AddStroking(1, 40, 11, 42, StrokeType::Forehand, {}, {}, {}, 1, 1, 1, 1, 1);
  };
  const Change told = [](Judge& match) { match.one.AddTimeToOpponentStrike(1); };
  const Change decided = [](Judge& match) { match.gameState.isFault(true); };
  const Change dead = [](Judge& match) { match.ball.isInGame(false); };

  // A stroke can appear in the situation as well as in the input column. The move after a stroke
  // relies on this: both inputs are judged in one run, and both have to pass.
  const struct {
    const char* name;
    Change input;
    std::vector<Change> situation;
    bool approved;
  } cases[] = {
      {"a forfeit at any time", forfeit, {}, true},
      {"a stroke by the receiver", stroke, {receiving, flight}, true},
      {"a stroke by somebody else", stroke, {flight}, false},
      {"a stroke without a flight", stroke, {receiving}, false},
      {"a stroke a little early", stroke, {receiving, flight, contactIn(3)}, true},
      {"a stroke before the ball has come", stroke, {receiving, flight, contactIn(4)}, false},
      {"letting the ball pass", noStroke, {receiving, flight}, true},
      {"letting no ball pass", noStroke, {receiving}, false},
      {"a move", move, {}, true},
      {"a move while locked", move, {locked}, false},
      {"a move during a stroke", move, {locked, busy}, true},
      {"a move after the stroke of the same message", move, {locked, stroke, receiving, flight}, true},
      {"a toss by the server", toss, {serving}, true},
      {"a toss by somebody else", toss, {opponentServes}, false},
      {"a second toss", toss, {serving, tossed}, false},
      {"receiving in time", receive, {expected}, true},
      {"receiving too late", receive, {}, false},
      {"receiving while locked", receive, {expected, locked}, false},
      {"receiving after a fault", receive, {expected, decided}, false},
      {"a time during play", time, {}, true},
      {"a time that is known", time, {told}, false},
      {"a time without play", time, {dead}, false},
      {"a time of the server's", time, {dead, serving}, true},
  };
  for (const auto& [name, input, situation, approved] : cases) {
    SCOPED_TRACE(name);
    logging::Capture log;
    Judge match;
    // The situation comes first, so an input that belongs to it is created before the one under
    // test.
    for (const Change& change : situation) change(match);
    input(match);
    match.Run();
    // A rejected input leaves one identity input behind, so that the player's tick still has an
    // input.
    EXPECT_EQ(match.Count(I::PreIdentityInput), approved ? 0u : 1u);
    // Counts against the whole context, because a case may hold more inputs than the one under
    // test. After a rejection exactly one entity is without approval.
    EXPECT_EQ(match.Count(I::Approved), match.contexts.input.Count() - (approved ? 0 : 1));
    EXPECT_EQ(log.Contains("Reject input of type"), !approved);
  }
}

TEST(InputServer, CountsClientsThatRunAhead) {
  Judge match;
  match.one.AddReceiver(1);
  match.AddFlight();
  // Nothing advances the time between the rounds, so the latest tick stays at 62. The strokes
  // arrive at 67, 65, 67 and 62, of which the first three are too early to be possible.
  for (const int32_t ahead : {5, 3, 5, 0}) {
    match.AddStroke(kLatestTick + ahead);
    match.Run();
    EXPECT_EQ(match.Count(I::PreIdentityInput), 0u);  // inputs of clients that run ahead are accepted
    // Removes the judged stroke, so that the next round counts just the new one.
    match.EndStep();
  }
  const MatchStatsInvalidTickComponent& stats = match.Stats();
  EXPECT_EQ(stats.ValidInputCount, 1);
  EXPECT_EQ(stats.InvalidInputCount, 3);
  EXPECT_EQ(stats.MinTicksAhead, 3);
  EXPECT_EQ(stats.MaxTicksAhead, 5);
  EXPECT_EQ(stats.FirstTicksAhead, 5);
  // The last stroke was on time and doesn't overwrite this value, which belongs to the last one
  // that ran ahead.
  EXPECT_EQ(stats.LastTicksAhead, 5);
  // 5 + 3 + 5 = 13; together with the count of 3 this gives an average.
  EXPECT_EQ(stats.SumTicksAhead, 13);
  // Keeps the client's tick that belongs to the smallest lead, here 62 + 3 = 65.
  EXPECT_EQ(stats.MinTicksAheadClientSimulationTick, kLatestTick + 3);
}

TEST(InputServer, MayRejectClientsThatRunAhead) {
  logging::Capture log;
  // The same situation as above, where a stroke was accepted despite its tick. With this option a
  // lead of one tick is enough for a rejection.
  Judge match({.RejectInputOnTickHackDetection = true, .TourId = "tour9"});
  match.one.AddReceiver(1);
  match.AddFlight();
  match.AddStroke(kLatestTick + 1);
  match.Run();
  const auto identity = match.contexts.input.GetGroup(I::AllOf(I::PreIdentityInput, I::Approved));
  // The identity input takes over the tick of the stroke it replaces and is itself approved.
  EXPECT_EQ(identity.Single().preIdentityInput().SimulationTick, kLatestTick + 1);
  EXPECT_TRUE(log.Contains("tour9"));
}

TEST(InputServer, LetsAPlayerDrinkWhatIsLeftOncePerCoolDown) {
  struct Drinks : IMetagameBoostersConfig {
    // Hands out a pointer to a member, which stays valid as long as the match's config holds this
    // object. Other ids give null, which is the case of the unknown drink.
    const BoosterConfig* GetBoosterConfig(std::string_view id) const override {
      return id == "drink" ? &drink : nullptr;
    }
    BoosterConfig drink{.Type = BoosterType::ENERGY_DRINK};
  };
  const struct {
    const char* name;
    // The numbers are what the player has and what is already used: 2 and 1 leave one, 2 and 2
    // leave none.
    PlayerBooster booster;
    bool coolsDown;
    uint32_t approved;
    bool logged;
  } cases[] = {
      {"one is left", {"drink", 2, 1}, false, 1, false},
      {"none is left", {"drink", 2, 2}, false, 0, true},
      {"too soon", {"drink", 2, 1}, true, 0, true},
      {"no drink", {"unknown", 2, 1}, false, 0, false},
  };
  for (const auto& [name, booster, coolsDown, approved, logged] : cases) {
    SCOPED_TRACE(name);
    logging::Capture log;
    // Starts without systems, because the config has to be replaced before Use builds the system
    // with it.
    NetcodeMatch match{};
    match.config->BoostersConfig = std::make_shared<Drinks>();
    match.Use({"InputServerSystem"});
    match.one.AddBoosters(1, {booster});
    // A fixed timer on the player is what marks the cool-down.
    if (coolsDown) match.one.AddFixedTimer(10);
    match.contexts.input.CreateEntity().AddPreBoosterInput({kTick, booster.BoosterId, 1});
    match.Run();
    EXPECT_EQ(match.Count(I::Approved), approved);
    // A booster without a config isn't approved either, but unlike the other two refusals it
    // leaves no such line in the log.
    EXPECT_EQ(log.Contains("Reject input"), logged);
  }
}
