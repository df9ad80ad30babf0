/*
 * Covers both ends of a replay: the systems that record snapshots and input states during a match,
 * and the one that holds a rerun to its recording. The recording tests change a match, run the
 * recorder and look into the replay context. The playback tests build a recording from the match's
 * own state, so that a rerun agrees with it until a test moves the clock or the score. Differences
 * are counted in a stats object that the test shares with the system.
 */
#include "match/model/components/ball_component.h"
#include "match/model/components/end_game_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/replay_input_state_component.h"
#include "match/model/components/score_component.h"
#include "match/model/replay_context.h"
#include "match/model/replay_matcher.h"
#include "match/netcode/replay/replay.h"
#include "match/netcode/replay/replay_capture.h"
#include "match/netcode/replay/replay_playback.h"
#include "match/netcode/replay/replay_snapshot_codec.h"
#include "match/netcode/server/netcode_match.h"
#include "match/rules/replay_divergence_stats.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"

using namespace match;
using namespace match::testing;

namespace {

// Replays a match that ended 7:3 when it was recorded. The recording has a snapshot of rally 4.
struct Rerun : NetcodeMatch {
  // Captures the match as it stands, at 0:0, so only the tick can differ from the recording at
  // first. The system is created last because it takes the finished replay.
  explicit Rerun(int32_t recordedTick) {
    const auto replay = std::make_shared<Replay>();
    replay->Snapshots = {{recordedTick, 4, ReplaySnapshotCodec::Capture(contexts).value()}};
    replay->RecordedOutcome = {true, 7, 3, Team::A};
    system.emplace(contexts, replay, config->WorldConstants, stats);
  }
  ScoreComponent& Score() const { return gameState.score(); }

  const std::shared_ptr<ReplayDivergenceStats> stats = std::make_shared<ReplayDivergenceStats>();
  // Optional, since it can't be constructed before the constructor body has built the replay.
  std::optional<ServerReplaySnapshotApplySystem> system;
};

}  // namespace

TEST(ReplayCapture, TakesASnapshotWheneverTheRallyChanges) {
  NetcodeMatch match;
  ServerReplaySnapshotWriterSystem writer(match.contexts);
  // The first run takes a snapshot, the repeated 4 doesn't, and 5 and the return to 4 do. A change
  // in either direction counts, which makes three.
  for (const int32_t rally : {4, 4, 5, 4}) {
    match.gameState.rallyCounter().Rally = rally;
    writer.Execute();
  }
  EXPECT_EQ(match.contexts.replay.GetGroup(ReplayMatcher::ReplaySnapshot).Count(), 3u);
}

TEST(ReplayCapture, KnowsWhereTheBallWasAtAnInput) {
  // The start is where NetcodeMatch launches the ball. The contact is a point away from it, so the
  // two can't be confused.
  constexpr core::Vector3 start{0, 1, -10}, contact{1, 2, 3};
  const std::function<void(GameEntity&)> flies = [](GameEntity&) {},
                                         isMet =
                                             [&](GameEntity&ball) {
                                               ball.AddStrokeContact(1, 50, contact, StrokeType::Forehand, {},
                                                                     false);
                                             },
                                         rises =
                                             [](GameEntity&ball) {
                                               // Takes away the forward speed of 20 and keeps the
                                               // upward 5, which makes the flight a toss.
                                               ball.flightState().SetInitialVelocity({0, 5, 0});
                                             },
                                         isHeld = [](GameEntity&ball) { ball.RemoveFlightState(); };
  const struct {
    const char* name;
    std::function<void(GameEntity&)> ball;
    InputMessageType input;
    int32_t owner;
    std::optional<core::Vector3> expected;  // empty if the player is still on the way
  } cases[] = {
      {"a move under the ball", flies, InputMessageType::MoveInput, 1, std::nullopt},
      {"a stroke that still waits for the ball", flies, InputMessageType::StrokeInput, 2, std::nullopt},
      {"a stroke that has just met it", flies, InputMessageType::StrokeInput, 1, start},
      {"a stroke with its contact", isMet, InputMessageType::StrokeInput, 2, contact},
      {"a move during a toss", rises, InputMessageType::MoveInput, 1, start},
      {"a move before the serve", isHeld, InputMessageType::MoveInput, 1, core::Vector3()},
  };
  for (const auto& [name, change, input, owner, expected] : cases) {
    SCOPED_TRACE(name);
    NetcodeMatch match;
    // Moves the ball on from the start of its flight, so that its present position and the start
    // are different answers.
    match.ball.ball().ParametricTime = 0.5f;
    change(match.ball);
    ServerReplayInputStateRecorder(match.contexts).Record(input, owner);
    const ReplayInputState& state = match.contexts.replay.GetEntities().Single().replayInputState().Value;
    EXPECT_EQ(state.globalTick, 50);
    EXPECT_EQ(state.ballInPlay, match.ball.hasFlightState());
    // A held ball has no flight state to ask, so that case must give an expected position and keep
    // the right-hand branch from running.
    EXPECT_EQ(state.ball, expected ? *expected : match.ball.flightState().Trajectory().PositionAtTime(0.5f));
    ASSERT_EQ(state.players.size(), 2u);
    EXPECT_EQ(state.players[1].z, 10);
  }
}

TEST(ReplayPlayback, SetsAClockThatIsMoreThanATickOff) {
  // The clock stands at 50 and is compared with the tick after the recorded one. For 48 that is
  // 49, one off, and the clock is left alone; for 47 it is 48, two off, and the clock is set to
  // it.
  for (const auto& [recorded, expected] : {std::pair(47, 48), {48, 50}, {50, 50}, {51, 52}}) {
    Rerun match(recorded);
    match.system->Execute();
    EXPECT_EQ(match.clock.clock().Tick, expected) << recorded;
    EXPECT_EQ(match.stats->WrongRallies, 0);
  }
}

TEST(ReplayPlayback, EndsWithTheRecordedResultAfterTheLastRally) {
  Rerun match(49);
  // Changed after the snapshot was captured, so the rerun now has 0:2 against a recorded 0:0. The
  // system restores the score and counts one wrong rally.
  match.Score().ScoreTeamB = 2;
  match.system->Execute();
  EXPECT_EQ(match.Score().ScoreTeamB, 0);
  EXPECT_EQ(match.stats->WrongRallies, 1);
  EXPECT_FALSE(match.gameState.hasEndGame());
  // The recording has no snapshot for rally 5, so its outcome is applied and a second wrong rally
  // is counted. Rally 6 shows that the ending isn't counted again.
  for (const int32_t rally : {5, 6}) {
    match.gameState.rallyCounter().Rally = rally;
    match.system->Execute();
    EXPECT_EQ(match.gameState.endGame().Winner, Team::A);
    EXPECT_EQ(match.Score().ScoreTeamA, 7);
    EXPECT_EQ(match.Score().ScoreTeamB, 3);
    EXPECT_EQ(match.stats->WrongRallies, 2);
  }
  EXPECT_TRUE(match.stats->Finished);
}
