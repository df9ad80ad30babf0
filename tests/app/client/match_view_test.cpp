#include <gtest/gtest.h>

#include "app/client/client_test.h"
#include "app/client/played_match.h"
#include "engine/core/application.h"
#include "engine/core/log.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/input/gamepad.h"
#include "engine/render/camera.h"
#include "engine/ui/driver.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/position_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "presentation/ball/ball_visual.h"
#include "ui/screens/match/match_frame.h"

namespace app {
namespace {

using core::Vector3;
using G = match::GameMatcher;

struct MatchView : ClientTest {};
struct MatchControls : ClientTest {};

// Checks a minute of a match that plays itself, as the player sees it. Nothing is drawn.
TEST_F(MatchView, TheBallFliesSmoothlyAndInSight) {
  constexpr double usual = 1.0 / 60, longestAway = 0.25;  // seconds
  // The seconds that a frame takes, and those that one in a hundred takes.
  for (const auto& [shortest, longest] : {std::pair(usual, usual), {0.1, 0.1}, {usual, 0.5}}) {
    SCOPED_TRACE(testing::Message() << "frames of " << shortest << " s, now and then " << longest << " s");
    PlayedMatch match({.Seed = 6, .PlaysItself = true});
    core::Frame::Step(usual, 10);
    const auto balls =
        match.Contexts()->game.GetGroup(G::AllOf(G::Ball, G::BallVisual, G::InGame, G::FlightState));
    std::optional<Vector3> last;
    double away = 0, flown = 0;
    int frame = 10;
    for (double time = 0; time < 60; time += core::Time::Delta()) {
      core::Frame::Step(++frame % 100 == 0 ? longest : shortest);
      const float farthest = 0.8f + 33 * core::Time::Delta();  // the opponent's strokes arrive a step late
      if (balls.IsEmpty()) {
        last.reset();
        away = 0;
        continue;
      }
      const Vector3 ball = balls.Single().ballVisual().Position();
      const core::Transform* shadow = balls.Single().ballVisual().Visual->GetTransform().Find("BlobShadow");
      if (shadow->GetObject().IsActive()) {
        ASSERT_LT(Distance(shadow->Position(), {ball.x, 0, ball.z}), 0.02f) << time << " s";
      }
      if (last) {
        ASSERT_LT(Distance(ball, *last), farthest) << time << " s, at " << ToString(ball);
        flown += core::Time::Delta();
      }
      last = ball;
      const Vector3 seen = render::Camera::Main()->WorldToViewport(ball);
      // Far outside the court, the point is over.
      const bool isGone = std::abs(ball.z) > 13 || std::abs(ball.x) > 5;
      away = isGone || core::Rect{0, 0, 1, 1}.Contains({seen.x, seen.y}) ? 0 : away + core::Time::Delta();
      ASSERT_LT(away, longestAway) << time << " s, at " << ToString(ball);
    }
    EXPECT_GT(flown, 15);
  }
}

TEST_F(MatchView, ThePlayerIsToldWhyThereIsNoCourt) {
  ui::Driver t;
  PlayedMatch match({.Seed = 6});
  t.Step(0.01);
  EXPECT_TRUE(t.Shown("LoadingView"));  // the court isn't loaded yet
  t.Until([&] { return !t.Shown("LoadingView"); }, 1);
  EXPECT_TRUE(t.Shown("GameplayScoresView"));

  bool hasLeft = false;
  match.Frame().PresentLoading("match_client");
  match.Frame().PresentDisconnectedError("match_client", [&] { hasLeft = true; });
  t.Step();
  t.Press(input::Key::Back);  // neither closes the popup nor opens the match's question whether to give up
  t.Step();
  EXPECT_FALSE(hasLeft);
  t.Click("GenericPopupView/Button1");  // the popup lies above the loading screen
  t.Until([&] { return hasLeft; });
}

// A minimised game leaves its match, and joins it again when it is back.
TEST_F(MatchView, TheMatchGoesOnAfterAPause) {
  // Keeps quiet about messages that the server still sends to a player who has left.
  const logging::Capture log;
  PlayedMatch match({.Seed = 6, .PlaysItself = true});
  core::Frame::Step(1.0 / 60, 60 * 3);
  core::Application::SetPaused(true);
  core::Frame::Step(1.0 / 60, 60);
  core::Application::SetPaused(false);
  const std::string score = match.Score();
  core::Frame::Step(1.0 / 60, 60 * 30);
  EXPECT_NE(match.Score(), score);
}

TEST_F(MatchControls, TheGamepadsStickMovesThePlayer) {
  PlayedMatch match({.Seed = 6});
  core::Frame::Step(1.0 / 60, 60 * 5);
  const auto player = match.Contexts()->game.GetGroup(G::AllOf(G::LocalPlayer, G::Position));
  const auto moveFor = [&](float stick) {
    const float from = player.Single().position().Position.x;
    input::Gamepad::ReportSticks({stick, 0}, {});
    core::Frame::Step(1.0 / 60, 60);
    return player.Single().position().Position.x - from;
  };
  input::Gamepad::ReportConnected(true);
  const float there = moveFor(1), back = moveFor(-1);
  EXPECT_GT(std::abs(there), 0.3f);
  EXPECT_LT(there * back, 0);
  input::Gamepad::ReportConnected(false);
}

TEST_F(MatchControls, TheGamepadsRightButtonOpensTheChatAndThenAsksWhetherToLeave) {
  ui::Driver t;
  PlayedMatch match({.Seed = 6});
  t.Until([&] { return t.Shown("ChatButton"); }, 5);
  input::Gamepad::ReportConnected(true);
  const auto press = [&] {
    for (const bool isDown : {true, false}) {
      input::Gamepad::ReportButton(input::GamepadButton::East, isDown);
      core::Frame::Step(1.0 / 60, 30);
    }
    return std::pair(t.Shown("MuteToggle"), t.Shown("GenericPopupView"));
  };
  EXPECT_EQ(press(), std::pair(true, false));
  EXPECT_EQ(press(), std::pair(false, true));
  EXPECT_EQ(press(), std::pair(false, false));
  input::Gamepad::ReportConnected(false);
  t.Press(input::Key::Back);
  core::Frame::Step(1.0 / 60, 30);
  EXPECT_TRUE(t.Shown("GenericPopupView"));
}

}  // namespace
}  // namespace app
