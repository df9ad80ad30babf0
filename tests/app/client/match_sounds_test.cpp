#include <gtest/gtest.h>

#include "app/client/client_test.h"
#include "app/client/played_match.h"
#include "app/client/replay_player.h"
#include "app/client/watched_replay.h"
#include "engine/audio/listen.h"
#include "engine/core/log.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/sound_request_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/sound_event_type.h"
#include "presentation/ball/ball_warp_systems.h"

namespace app {
namespace {

using G = match::GameMatcher;

struct MatchSounds : ClientTest {};

// Checks a minute of a match that plays itself.
TEST_F(MatchSounds, EveryStrokeIsHeardAsTheRacketMeetsTheBall) {
  constexpr float loudest = 0.9f, quietest = 0.01f, stroke = 0.12f;
  const logging::Capture log;
  PlayedMatch match({.Seed = 6, .PlaysItself = true});
  core::Frame::Step(1.0 / 60, 10);
  const auto strokes = match.Contexts()->game.GetGroup(G::AllOf(G::Player, G::Stroking, G::Clock));
  std::map<int32_t, int32_t> lastHits;
  int hits = 0, framesSinceHit = 1000;
  float peakSinceHit = 0, peakOfSecond = 0;
  for (int frame = 0; frame < 60 * 60; ++frame) {
    core::Frame::Step();
    for (const match::GameEntity& player : strokes) {
      const int32_t tick = player.stroking().CollisionTick + presentation::DisplayDelayTicks(player);
      if (player.clock().Tick != tick || std::exchange(lastHits[player.player().Id], tick) == tick) continue;
      ++hits;
      framesSinceHit = 0;
      peakSinceHit = 0;
    }
    const float peak = audio::testing::Listen(1.f / 60);
    ASSERT_LT(peak, loudest) << frame / 60.0 << " s";
    peakSinceHit = std::max(peakSinceHit, peak);
    if (framesSinceHit++ == 1) {
      EXPECT_GT(peakSinceHit, stroke) << frame / 60.0 << " s";
    }
    peakOfSecond = std::max(peakOfSecond, peak);
    if (frame % 60 == 59) {
      EXPECT_GT(std::exchange(peakOfSecond, 0.f), quietest) << frame / 60.0 << " s";
    }
  }
  EXPECT_GT(hits, 15);
  EXPECT_FALSE(log.Contains("Audio error"));
  audio::testing::Silence();
}

// Returns how often each kind of sound is asked for while somebody watches a recorded match in frames of this
// length.
std::map<std::string_view, int> HeardInFramesOf(double seconds, const match::Replay& recorded) {
  core::Frame::Reset();
  const auto player = core::Make<ReplayPlayer>(ReplayPlayer::Dependencies{});
  player->Play(std::make_shared<match::Replay>(recorded), "ann", metagame::PostReplayScreen::MainMenu);
  while (!player->Watched() || !player->Watched()->Contexts()) core::Frame::Step();
  const auto requests = player->Watched()->Contexts()->game.GetGroup(G::SoundRequest);
  std::map<std::string_view, int> heard;
  const auto listen = [&] {
    for (const match::GameEntity& request : requests) ++heard[core::Name(request.soundRequest().Type)];
  };
  // Listens before the match's update, which plays the sounds and removes their requests.
  const core::Connection listening =
      core::Frame::Add(core::Phase::Update, "listener", listen, {core::Frame::Place::Before, "match"});
  while (!player->Watched()->HasEnded()) core::Frame::Step(seconds);
  return heard;
}

TEST_F(MatchSounds, ARecordedMatchSoundsAlikeOnSlowPhones) {
  match::Replay recorded = match::testing::RecordBotMatch(1);
  recorded.MatchData.TourId = "Tour1";
  recorded.MatchData.P1.PlayerId = "ann";
  recorded.MatchData.P2.PlayerId = "bob";
  const auto usual = HeardInFramesOf(1.0 / 60, recorded), slow = HeardInFramesOf(1.0 / 15, recorded);
  EXPECT_GT(usual.at("BallHit"), 10);
  for (const auto& [kind, count] : usual) {
    if (kind.starts_with("StrokeCounter")) continue;  // chance decides how often the crowd cheers
    EXPECT_NEAR(slow.contains(kind) ? slow.at(kind) : 0, count, count * 0.1) << kind;
  }
}

}  // namespace
}  // namespace app
