/*
 * Records bot matches, plays the replays back and checks that the result and the rallies agree
 * with the recording, also when inputs are lost, bytes are damaged or the simulation throws.
 * Snapshots decide what a test can show: with them, a run that strays is corrected and counted in
 * WrongRallies; without them, it must keep its course by the inputs. Tests that clear Snapshots
 * thus look at the simulation itself.
 */
#include "match/assembly/factory/replay_match.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "match/assembly/factory/damaged_data.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/replay/replay_serializer.h"
#include "match/rules/replay_divergence_stats.h"
#include "match/simulation/server/input_state_recorder.h"

namespace match {
namespace {

using testing::Items;
using testing::MatchContent;
using testing::Watch;
using testing::Watched;

// Caps the recorded points at three, the PointsToWinGame of BotMatch, so a recorded 4:2 is
// expected as 3:2. The two numbers must change together.
void ExpectResult(const core::OrderedMap<Team, int32_t>& scores, const ReplayOutcome& recorded) {
  constexpr int32_t toWin = 3;  // an advantage adds no point to the result
  EXPECT_EQ(scores.at(Team::A), std::min(recorded.scoreTeamA, toWin));
  EXPECT_EQ(scores.at(Team::B), std::min(recorded.scoreTeamB, toWin));
}

TEST(ReplayMatch, RunsAsItWasRecorded) {
  for (const int32_t seed : {1, 2, 3}) {
    const Replay replay =
        *ReplaySerializer::Parse(ReplaySerializer::Serialize(testing::RecordBotMatch(seed)), std::nullopt);
    ASSERT_GE(replay.Snapshots.size(), 3u);
    ASSERT_FALSE(replay.InputStates.empty());
    Replay unaided = replay;
    unaided.Snapshots.clear();
    // Runs with snapshots first and then without. The cast gives both entries the same pointer
    // type, which the list needs.
    for (const Replay* version : {&replay, static_cast<const Replay*>(&unaided)}) {
      const Watched watched = Watch(std::make_shared<Replay>(*version));
      ExpectResult(watched.Scores, replay.RecordedOutcome);
      EXPECT_EQ(watched.Stats.WrongRallies, 0) << seed;
      EXPECT_TRUE(watched.Stats.Finished);
    }
  }
}

// In this match, a bot lets the ball pass. The point must end at the same step, or all later inputs would
// come too early.
TEST(ReplayMatch, StartsEachRallyInItsStep) {
  const Replay recorded = testing::RecordBotMatch(5);
  // Guards the choice of seed: if a change to the bots removes the passed ball, the test needs
  // another seed to mean anything.
  ASSERT_TRUE(std::ranges::any_of(recorded.Inputs, [](const Replay::Input& input) {
    return std::holds_alternative<NoStrokeInputComponent>(input.message);
  }));
  const auto unaided = std::make_shared<Replay>(recorded);
  unaided->Snapshots.clear();
  const testing::Rerun rerun(unaided);
  const auto rally = [&] {
    return rerun.Match.Contexts()
        .gameState.GetGroup(GameStateMatcher::RallyCounter)
        .Single()
        .rallyCounter()
        .Rally;
  };
  int32_t previous = -1, step = 0;
  for (const Replay::Snapshot& snapshot : recorded.Snapshots) {
    // `previous` takes the rally before each step, so after the loop it holds the value one step
    // before the snapshot. A snapshot of rally 2 thus needs 1 there; had the rally begun a step
    // early, it would already be 2.
    for (; step < snapshot.tick; ++step) previous = rally(), rerun.Match.Loop().Step();
    EXPECT_EQ(rally(), snapshot.rally);
    EXPECT_EQ(previous, snapshot.rally - 1);
  }
}

// Whoever leaves loses, even in the lead.
TEST(ReplayMatch, EndsWhenAPlayerLeaves) {
  int32_t lastTick = 0;
  // Plays until team A leads, then makes player 1 leave in the tick after the current one. Without
  // the lead, team B's win would not show that leaving decides the match.
  const Replay recorded = testing::RecordBotMatch(1, [&](const ServerMatch& match) {
    Contexts& contexts = match.Contexts();
    const auto score = [&]() -> const ScoreComponent& {
      return contexts.gameState.GetGroup(GameStateMatcher::Score).Single().score();
    };
    while (score().ScoreTeamA <= score().ScoreTeamB) match.Loop().Step();
    lastTick = contexts.game.GetEntitiesWithPlayer(1).Single().clock().Tick + 1;
    InputEntity& leaving = contexts.input.CreateEntity();
    leaving.AddPreForfeitInput({lastTick, 1});
    leaving.AddClock(lastTick);
    leaving.AddOwner(1);
  });
  ASSERT_EQ(recorded.RecordedOutcome.winner, Team::B);
  const testing::Rerun rerun(std::make_shared<Replay>(
      *ReplaySerializer::Parse(ReplaySerializer::Serialize(recorded), std::nullopt)));
  testing::RunToItsEnd(rerun.Match, *rerun.Server);
  EXPECT_EQ(rerun.Server->scores.at(Team::A), recorded.RecordedOutcome.scoreTeamA);
  // Team B gets the full three points, though it was behind when player 1 left.
  EXPECT_EQ(rerun.Server->scores.at(Team::B), recorded.MatchData.PointsToWinGame)
      << "as in the match's result";
  EXPECT_TRUE(rerun.Server->forfeited.at(Team::A));
  EXPECT_FALSE(rerun.Server->forfeited.at(Team::B));
  EXPECT_EQ(rerun.Stats->WrongRallies, 0);
  // A rerun that ignored the forfeit would play on past this tick.
  EXPECT_LE(rerun.Match.Contexts().game.GetEntitiesWithPlayer(1).Single().clock().Tick, lastTick + 2);
}

// The stamina that strokes cost depends on the types of items, which replay files don't contain.
TEST(ReplayMatch, KnowsWhatThePlayersWore) {
  Replay recorded = testing::RecordBotMatch(1);
  recorded.MatchData.P1.EquippedItems = {{"37f7510d-42fc-473c-b90d-60f4cf59480b", 5, ItemType::RACKET}};
  const auto replay = ReplaySerializer::Parse(ReplaySerializer::Serialize(recorded), std::nullopt);
  const ServerMatch::Settings settings =
      ReplayMatchSettings(MatchContent(), Items(), std::make_shared<Replay>(replay.value()),
                          std::make_shared<ReplayDivergenceStats>(), TerrainType::Hard);
  // The file has dropped the type, so it has to come from Items().
  EXPECT_EQ(settings.Match.P1.EquippedItems.at(0).Type, ItemType::RACKET);
}

TEST(ReplayMatch, IsPulledBackOntoItsCourse) {
  const auto replay = std::make_shared<Replay>(testing::RecordBotMatch(1));
  // Which strokes go depends on their ticks, not on chance, so each run loses the same ones.
  const size_t dropped = std::erase_if(replay->Inputs, [](const Replay::Input& input) {
    return std::holds_alternative<StrokeInputComponent>(input.message) && input.tick % 2 == 0;
  });
  ASSERT_GT(dropped, 0u);
  const ReplayOutcome outcome = replay->RecordedOutcome;
  const Watched watched = Watch(replay);
  // Shows that the lost strokes did change the course; otherwise the right result below would
  // prove nothing.
  EXPECT_GT(watched.Stats.WrongRallies, 0);
  ExpectResult(watched.Scores, outcome);
}

TEST(ReplayMatch, EndsWhenItWaitsForAStrokeThatNeverComes) {
  const auto replay = std::make_shared<Replay>(testing::RecordBotMatch(1));
  replay->Snapshots.clear();
  // Half of the inputs are gone and, without snapshots, nothing puts the match back on its course.
  // Watch gives up after 50,000 steps, so an endless wait fails the test.
  replay->Inputs.resize(replay->Inputs.size() / 2);
  const ReplayOutcome outcome = replay->RecordedOutcome;
  const Watched watched = Watch(replay);
  ExpectResult(watched.Scores, outcome);
}

TEST(ReplayMatch, EndsWithTheRecordedResultWhenItsSimulationFails) {
  struct Faulty final : IInputStateRecorder {
    void Record(InputMessageType, int32_t) override {
      // Throws on the third record alone; the calls before and after it succeed.
      if (++records == 3) throw core::InvalidOperation("a fault");
    }
    int records = 0;
  };
  const auto replay = std::make_shared<Replay>(testing::RecordBotMatch(1));
  const ReplayOutcome outcome = replay->RecordedOutcome;
  ServerMatch::Settings settings = ReplayMatchSettings(
      MatchContent(), Items(), replay, std::make_shared<ReplayDivergenceStats>(), TerrainType::Hard);
  const auto server = std::make_shared<testing::MatchEndListener>();
  settings.Services.Provide<IGameplayMatchServer>(server);
  settings.Services.Provide<IInputStateRecorder>(std::make_shared<Faulty>());
  const logging::Capture log;
  ServerMatch match(MatchContent(), std::move(settings));
  // Must be set before EndOnRecordedResultAfterFailure, which has to take this handler's place; if
  // the handler still ran, ADD_FAILURE would fail the test.
  match.Loop().OnFailure = [](const std::exception& failure) { ADD_FAILURE() << failure.what(); };
  EndOnRecordedResultAfterFailure(match, outcome);
  testing::RunToItsEnd(match, *server);
  ExpectResult(server->scores, outcome);
  EXPECT_TRUE(log.Contains("Replay simulation crashed"));
}

// Any file ends in an error or in a match that can be run.
TEST(ReplayMatch, SurvivesDamagedFiles) {
  const logging::Capture log;
  const std::vector<uint8_t> file = ReplaySerializer::Serialize(testing::RecordBotMatch(1));
  const auto server = std::make_shared<testing::MatchEndListener>();
  int played = 0;
  testing::ReadDamaged({file}, 200, [&](std::span<const uint8_t> damaged) {
    const auto replay = ReplaySerializer::Parse(damaged, std::nullopt);
    if (!replay) return;
    // Lives outside the try block so that the steps below can too. An exception while stepping is
    // then not taken for a rejected file.
    std::optional<ServerMatch> match;
    try {
      ServerMatch::Settings settings =
          ReplayMatchSettings(MatchContent(), Items(), std::make_shared<Replay>(*replay),
                              std::make_shared<ReplayDivergenceStats>(), TerrainType::Hard);
      settings.Services.Provide<IGameplayMatchServer>(server);
      match.emplace(MatchContent(), std::move(settings));
    } catch (const core::Error&) {
      return;  // unknown items or attributes
    }
    for (int step = 0; step < 400; ++step) match->Loop().Step();
    ++played;
  });
  // Without this, the test would pass even if each damaged file were turned away.
  EXPECT_GT(played, 50);
}

}  // namespace
}  // namespace match
