/*
 * Opens the developer menu with its key and clicks through it as a developer would, during matches
 * against a bot and on a server. Each test picks one tool and looks for its effect outside the
 * menu: a stroke by the local player, a match won by forfeit, or a stored preference.
 */
#include "app/client/developer_tools.h"

#include "app/client/client_test.h"
#include "app/client/online_delegate.h"
#include "app/client/played_match.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/core/preferences.h"
#include "engine/core/until.h"
#include "engine/ui/driver.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"

namespace app {

struct DeveloperToolsTest : ClientTest {
  // Tools keep their choices in the preferences, as the last test shows, so these are cleared on
  // both sides of a test to keep one from affecting the next.
  DeveloperToolsTest() { core::Preferences::DeleteAll(); }
  ~DeveloperToolsTest() override { core::Preferences::DeleteAll(); }

  void Open() {
    t.Press(input::Key::F1);
    t.Step();
  }

  ui::Driver t;
  const DebugMenuSetup menu = StartDebugMenu();
};

TEST_F(DeveloperToolsTest, PlayForMePlaysTheDevelopersMatch) {
  const PlayedMatch match({.Seed = 1});
  t.Until([&] { return match.Contexts(); });
  // The group follows the entities as their components change, so it fills as soon as the local
  // player strokes. The test itself swipes nowhere, which leaves the tool to cause the stroke.
  const auto striking = match.Contexts()->game.GetGroup(
      match::GameMatcher::AllOf(match::GameMatcher::LocalPlayer, match::GameMatcher::Stroking));
  Open();
  t.Click("Tabs/Menu");
  t.Click("Gameplay");
  t.Click("Play For Me/Value");
  t.Click("Tabs/Close");
  t.Until([&] { return !striking.IsEmpty(); }, 30);
}

TEST_F(DeveloperToolsTest, OpponentsGiveUpWhereServersAreForDevelopment) {
  OnlineDelegate scene(
      OnlineScene::Read(json::ParseFile(core::Folders::Content() / "scenes/OnlineScene.json")));
  PlayedMatchOptions options{.TourId = scene.TourId()};
  options.FindMatch = [&](ui::MatchFrame& frame) { return scene.FindMatch(frame); };
  const auto match = core::Make<PlayedMatch>(options);
  // Advances the game by fixed steps until the condition holds, in place of the driver's own
  // waiting.
  const auto until = [](const std::function<bool()>& holds) {
    return core::testing::Until(
        holds, [] { core::Frame::StepFixed(); }, std::chrono::microseconds(300));
  };
  // Waiting for a first point makes sure that the match is under way when the opponent is told to
  // give up.
  ASSERT_TRUE(until([&] { return match->Contexts() && match->Score() != "0 : 0"; }));
  Open();
  t.Click("Tabs/Menu");
  t.Click("Gameplay");
  t.Click("Force Opponent Forfeit");
  EXPECT_TRUE(until([&] { return match->HasEnded(); }));
  EXPECT_TRUE(match->IsWon());
}

TEST_F(DeveloperToolsTest, StatsAreChosenDuringAMatch) {
  const PlayedMatch match({.Seed = 1});
  t.Until([&] { return match.Contexts(); });
  Open();
  t.Click("Screens");
  t.Click("Physics attributes");
  t.Click("Speed/More");
  t.Click("PhysicsAttributesDebugMenuView/Save");
  EXPECT_EQ(core::Preferences::GetInt("stats_override"), 1);
  t.Press(input::Key::Back);  // closes the screen; the match below must not get the key
  t.Step(1);
  EXPECT_FALSE(t.Shown("PhysicsAttributesDebugMenuView"));
  // In a match the Back key can ask whether to give up. That popup would show that the key got
  // through to the match.
  EXPECT_FALSE(t.Shown("GenericPopupView"));
}

}  // namespace app
