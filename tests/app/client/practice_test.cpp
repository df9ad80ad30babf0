#include <gtest/gtest.h>

#include "app/client/client_matches.h"
#include "app/client/client_test.h"
#include "app/client/played_match.h"
#include "engine/core/frame.h"
#include "engine/core/preferences.h"
#include "engine/ui/driver.h"
#include "match/assembly/local/local_match.h"
#include "match/model/components/ball_visual_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/player/player_highscore.h"
#include "ui/kit/localization/localization.h"

namespace app {
namespace {

struct PracticeTest : ClientTest {
  PracticeTest() { ui::Localization::SetPreferredLanguageAsync("en").Forget(); }
  ~PracticeTest() override { ui::Localization::Reset(); }
  static PlayedMatchOptions Options() {
    const char* const character = "53172691-7421-4652-81ea-b91be4bd8fe5";
    return {.PlaysItself = true,
            .Practice = std::vector{match::PlayerItem{
                .Id = character, .Type = MatchContent().Items->GetItemConfig(character).MetagameInfo.Type}}};
  }
};

TEST_F(PracticeTest, AMinuteBringsAScoreThatIsKept) {
  ui::Driver t;
  core::Preferences::Delete("highscore");
  PlayedMatch practice(Options());
  bool hasLeft = false;
  const core::Connection left = practice.Left.Add([&] { hasLeft = true; });
  core::Frame::Step(1.0 / 60, 60 * 40);
  EXPECT_FALSE(practice.HasEnded());
  const std::string score = practice.Score();
  EXPECT_GT(std::stoi(score), 0);
  t.Until([&] { return practice.HasEnded(); }, 30);
  const int32_t reached = std::stoi(t.Read("PracticeEndView/score"));
  EXPECT_GE(reached, std::stoi(score));
  EXPECT_EQ(metagame::PlayerHighscore::GetHighscore(), reached);
  EXPECT_EQ(t.Read("PracticeEndView/best"), "New record!");
  t.Click("PracticeEndView/home");
  EXPECT_TRUE(hasLeft);
}

TEST_F(PracticeTest, ASwipeOverAThirdOfTheWindowLandsInsideTheBaselineInWindowsOfAnyShape) {
  PlayedMatchOptions options = Options();
  options.PlaysItself = false;
  const PlayedMatch practice(options);
  const ui::Driver t;
  t.Until([&] { return practice.Contexts(); }, 2);
  const match::GameEntity& player =
      practice.Contexts()->game.GetGroup(match::GameMatcher::LocalPlayer).Single();
  for (const core::Vector2 window : {core::Vector2{1920, 1080}, {540, 1170}, {960, 1080}}) {
    render::Screen::SetResolution(int(window.x), int(window.y));
    input::Input::ReportScreen(window, 460 * window.y / 2436);
    t.Until([&] { return player.hasStrokeContact() && !player.hasStroking(); }, 15);
    const core::Vector2 from = Scale(window, {0.5f, 0.3f});
    constexpr int frames = 9;
    input::Input::ReportTouch(1, input::TouchPhase::Began, from);
    for (int frame = 1; frame <= frames; ++frame) {
      t.Step();
      input::Input::ReportTouch(1, frame < frames ? input::TouchPhase::Moved : input::TouchPhase::Ended,
                                from + core::Vector2{0, window.y / 3 * float(frame) / frames});
    }
    t.Until([&] { return player.hasStroking(); });
    EXPECT_NEAR(std::abs(player.stroking().TargetPosition.z), 10.9f, 1) << window.x;
  }
}

// Players who stand beside the court can't reach every ball.
TEST_F(PracticeTest, AfterABallOutOfReachThePlayerPlaysOn) {
  PlayedMatchOptions options = Options();
  options.PlaysItself = false;
  const PlayedMatch practice(options);
  ui::Driver t;
  t.Until([&] { return practice.Contexts(); }, 2);
  match::GameEntity& player = practice.Contexts()->game.GetGroup(match::GameMatcher::LocalPlayer).Single();
  const match::GameEntity& ball = practice.Contexts()->game.GetGroup(match::GameMatcher::Ball).Single();
  EXPECT_LT(ball.ballVisual().Position().y, 0) << "no ball floats in the air before the first throw";
  const auto put = [&](float x) {
    if (player.hasMovement()) player.RemoveMovement();
    player.ReplacePosition(core::Vector3{x, 0, -14});
  };
  t.Until(
      [&] {
        if (!player.hasReceiver()) put(-10);
        return player.isGiveUp() || player.isFlyBy();
      },
      15);
  put(0);
  for (const bool isAbout : {true, false, true})  // to meet the current ball, no ball, then the next one
    t.Until([&] { return player.hasStrokeContact() == isAbout; }, 10);
}

}  // namespace
}  // namespace app
