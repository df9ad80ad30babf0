/*
 * Hands input payloads to a match that runs ServerInputHandlerSystem alone and checks which are
 * queued, released, answered or refused. Receive turns what it accepts into input entities flagged
 * Waiting, and a later Run lifts the flag from those whose turn has come. Ticks decide the
 * outcome: in a fresh match 45 is still ahead of the players, 40 is already late, and the server
 * itself stands at 50. Tests that need another limit move a clock before they call Receive.
 */
#include "match/model/components/end_game_component.h"
#include "match/model/components/match_start_timestamp_component.h"
#include "match/model/components/pre_forfeit_input_component.h"
#include "match/model/components/pre_identity_input_component.h"
#include "match/model/components/replay_input_component.h"
#include "match/model/replay_context.h"
#include "match/netcode/server/netcode_match.h"

using namespace match;
using namespace match::testing;
using I = InputMatcher;

namespace {

// A fresh match is in this rally, so payloads built with the default pass the rally check and
// rally 3 counts as a wrong one.
constexpr int32_t kRally = 4;
constexpr float kNaN = std::numeric_limits<float>::quiet_NaN();

InputPayload Move(int32_t tick, int32_t owner = 1, int32_t rally = kRally,
                  core::Vector3 position = {1, 0, -9}) {
  return In(rally, MoveInputComponent(tick, owner, position));
}
InputPayload Stroke(int32_t tick, int32_t rally = kRally, int32_t ball = 1, float timeToLand = 1) {
  return In(rally, StrokeInputComponent(tick, 1,
                                        {ball, {0, 5, 20}, {0, 0, 8}, 1, {0, 1, 0}, 1, 1, timeToLand, 1, 1}));
}

// A queued move carries Waiting until its turn, so leaving that flag out matches the moves handed
// on to the simulation.
const ecs::Matcher<InputEntity> kReleasedMoves = I::PreMoveInput.NoneOf(I::Waiting);

}  // namespace

TEST(ServerInputHandler, ReleasesOneTickOfAPlayerInEachStep) {
  NetcodeMatch match{"ServerInputHandlerSystem"};
  // Tick 47 arrives before 45, so order of arrival can't pass for order of ticks. The first Run
  // releases player 1's move and throw of tick 45, the second goes straight on to 47 although 46
  // never came. Player 2's tick 130 comes out in the first Run too, because one player's queue
  // doesn't hold up another's.
  match.Receive({Move(47), Move(45)});
  match.Receive({In(kRally, ThrowInputComponent(45, 1)), Move(130, 2)});
  match.Run();
  EXPECT_EQ(match.Count(kReleasedMoves), 2u);  // one of each player
  EXPECT_EQ(match.Count(I::PreThrowInput.NoneOf(I::Waiting)), 1u);
  match.EndStep();
  match.Run();
  EXPECT_EQ(match.Count(kReleasedMoves), 1u);
  match.EndStep();
  EXPECT_EQ(match.contexts.input.Count(), 0u);
}

TEST(ServerInputHandler, AnswersLateInputsWithThePlayersPresentTick) {
  logging::Capture log;
  NetcodeMatch match({"ServerInputHandlerSystem"}, {.MatchId = "m7"});
  match.Receive({Move(40)});
  match.Run();
  EXPECT_EQ(match.Count(I::PreMoveInput), 0u);
  // The late move isn't simulated. An approved identity input takes its place and carries the
  // tick, so that the player still gets an answer.
  const auto answers = match.contexts.input.GetGroup(I::AllOf(I::PreIdentityInput, I::Approved));
  EXPECT_EQ(answers.Single().preIdentityInput().SimulationTick, 40);
  EXPECT_TRUE(log.Contains("because server is already at sim tick"));
  EXPECT_TRUE(log.Contains("PreMoveInput"));
  EXPECT_TRUE(log.Contains("m7"));
}

// A player's game may be behind the match, for example right after a return.
TEST(ServerInputHandler, ALateForfeitCountsAtThePresentTick) {
  NetcodeMatch match{"ServerInputHandlerSystem"};
  match.Receive({ForfeitInputComponent(30, 1)});
  match.Run();
  const auto forfeits = match.contexts.input.GetGroup(I::PreForfeitInput.NoneOf(I::Waiting));
  ASSERT_EQ(forfeits.Count(), 1u);
  // Tick 30 is past, but a forfeit must not be lost, so both the input and its clock are moved to
  // 41, the first tick that isn't late.
  EXPECT_EQ(forfeits.Single().preForfeitInput().SimulationTick, 41);
  EXPECT_EQ(forfeits.Single().clock().Tick, 41);
}

TEST(ServerInputHandler, KeepsOnlyInputsOfThisRallyThatDontRepeat) {
  // A null warning means that the log stays empty. The same move sent twice is dropped silently,
  // whereas a second stroke is dropped with a warning even when its tick differs.
  const struct {
    const char* name;
    std::vector<InputPayload> inputs;
    uint32_t kept;
    const char* warning;
  } cases[] = {
      {"another rally", {Stroke(45, 3)}, 0, "Ignore wrong rally pre stroke input"},
      {"a repetition", {Move(45), Move(45)}, 1, nullptr},
      {"moves of two ticks", {Move(45), Move(46)}, 2, nullptr},
      {"strokes of two ticks", {Stroke(45), Stroke(46)}, 1, "Ignore duplicated pre stroke input"},
      {"forfeits have no rally", {ForfeitInputComponent(45, 1)}, 1, nullptr},
  };
  for (const auto& [name, inputs, kept, warning] : cases) {
    SCOPED_TRACE(name);
    logging::Capture log;
    NetcodeMatch match{"ServerInputHandlerSystem"};
    match.Receive(inputs);
    EXPECT_EQ(match.Count(I::Waiting), kept);
    EXPECT_EQ(log.Lines().size(), warning ? 1u : 0u);
    EXPECT_TRUE(!warning || log.Contains(warning));
    EXPECT_EQ(match.contexts.replay.Count(), 1u);  // recorded as it came
  }
}

TEST(ServerInputHandler, OutsideTheGameOnlyEmojisCount) {
  NetcodeMatch match{"ServerInputHandlerSystem"};
  match.gameState.AddEndGame(Team::A, {});
  match.Receive({Move(45), EmojiInputComponent(45, 1, "smile"), ForfeitInputComponent(45, 1)});
  EXPECT_EQ(match.Count(I::Waiting), 1u);
  EXPECT_EQ(match.Count(I::PreEmojiInput), 1u);
}

TEST(ServerInputHandler, RefusesWhatNoHonestClientSends) {
  // Each bad input travels with a good Move(45), so that one refusal is seen not to cost the rest
  // of the batch. The far tick adds up to 163, owner 3 is not a player of this match, and ball 9
  // doesn't exist beside ball 1.
  const std::pair<const char*, InputPayload> refused[] = {
      {"no known kind", std::monostate()},
      {"nobody's", Move(45, 3)},
      {"far ahead", Move(50 + 2 + 10 + 100 + 1)},
      {"the end of time", Move(INT32_MAX)},
      {"not a place", Move(45, 1, kRally, {0, kNaN, 0})},
      {"in the air", Move(45, 1, kRally, {0, 20, -9})},
      {"not a time", Stroke(45, kRally, 1, std::numeric_limits<float>::infinity())},
      {"no such ball", Stroke(45, kRally, 9)},
      {"a novel", EmojiInputComponent(45, 1, std::string(129, 'a'))},
  };
  for (const auto& [name, input] : refused) {
    SCOPED_TRACE(name);
    logging::Capture log;
    NetcodeMatch match{"ServerInputHandlerSystem"};
    match.Receive({input, Move(45)});
    EXPECT_EQ(match.Count(I::Waiting), 1u);
    EXPECT_TRUE(log.Contains("Refuse input"));
    // The replay gets the input that passed and not the refused one, so playing it back can't
    // bring the refused one in.
    const auto& recorded = match.contexts.replay.GetEntities().Single().replayInput();
    EXPECT_EQ(recorded.Input->Inputs.size(), 1u);
  }
}

TEST(ServerInputHandler, LetsAClientRunAheadOfTheServerOnlySoFar) {
  logging::Capture log;
  NetcodeMatch match{"ServerInputHandlerSystem"};
  // No real time has passed, so the server's own tick counts. It is 50, and clients may be 100 ahead of it.
  match.clock.matchStartTimestamp().MatchStartedTime = -1;
  match.Receive({Move(150), Move(151)});
  EXPECT_EQ(match.Count(I::Waiting), 1u);
}

TEST(ServerInputHandler, KeepsUpWithItsPlayersWhenItIsTooSlow) {
  NetcodeMatch match{"ServerInputHandlerSystem"};
  // Ten seconds of real time pass while the server's tick stands still. Tick 250 is beyond 50 +
  // 100, so it passes only because the limit follows real time as well.
  core::Frame::Step(10);  // in which the match has made no step
  match.Receive({Move(250)});
  EXPECT_EQ(match.Count(I::Waiting), 1u);

  // A replay of this match accepts the same inputs, at whatever speed it runs.
  NetcodeMatch replay{"ServerInputHandlerSystem"};
  // No time passes for this second match, so a limit taken from the clock would refuse tick 250.
  // Marking the match as a replay is what lets it through.
  replay.gameState.isReplay(true);
  replay.contexts.time.Now = 50 * replay.contexts.time.FixedStep;
  replay.Receive({Move(250)});
  EXPECT_EQ(replay.Count(I::Waiting), 1u);
}

TEST(ServerInputHandler, AFloodFillsNoMoreThanThePlayersOwnQueue) {
  logging::Capture log;
  NetcodeMatch match{"ServerInputHandlerSystem"};
  // With the player's clock at -1000, the ticks from -260 to -1 are not late. They all differ, so
  // none is dropped as a repetition, and the queue's limit alone cuts the 260 moves to 256. The
  // other player's move still fits, which makes 257.
  match.one.ReplaceClock(-1000);
  for (int32_t tick = -260; tick < 0; ++tick) match.Receive({Move(tick)});
  EXPECT_EQ(match.Count(I::Waiting), 256u);
  match.Receive({Move(45, 2)});
  EXPECT_EQ(match.Count(I::Waiting), 257u);
}
