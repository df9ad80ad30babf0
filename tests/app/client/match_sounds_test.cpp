#include <gtest/gtest.h>

#include "app/client/client_test.h"
#include "app/client/played_match.h"
#include "engine/audio/listen.h"
#include "engine/core/log.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/player_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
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

}  // namespace
}  // namespace app
