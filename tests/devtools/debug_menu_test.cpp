/*
 * Drives the debug menu as a user would, through clicks, typing and frame steps, and checks both
 * what it shows and the variables behind it. Pages are registered with Add and stay for as long as
 * the returned connection does, while the menu finds them by name. The log history and the frame
 * counter are tested here too.
 */
#include "devtools/menu/debug_menu.h"

#include "devtools/pages/cheat_pages.h"
#include "engine/core/engine_test.h"
#include "engine/core/frame.h"
#include "engine/core/preferences.h"
#include "engine/core/time.h"
#include "engine/ui/driver.h"
#include "ui/art/icons.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/smart_text.h"

using namespace devtools;

namespace {

struct DebugMenuTest : core::EngineTest {
  DebugMenuTest() {
    ui::art::ProvideIcons();
    ui::Localization::SetPreferredLanguageAsync("en").Forget();
    ui::SmartTextInitializer::Init();
  }
  // The language is state shared beyond this test, so it is reset for the next one.
  ~DebugMenuTest() override { ui::Localization::Reset(); }

  void Open(InternalRudaraDebugMenu& menu, const std::string& page) const {
    menu.Show();
    menu.ShowPage(page);
    // The page needs a frame before its elements can be used.
    t.Step();
  }

  ui::Driver t;
};

TEST_F(DebugMenuTest, OpensWithFourQuickTapsAndCloses) {
  InternalRudaraDebugMenu menu;
  t.Step();
  for (int tap = 0; tap < 3; ++tap) t.Click("DebugInvisibleButton");
  t.Step(3.5);  // too late: the next tap counts as the first
  t.Click("DebugInvisibleButton");
  t.Step();
  EXPECT_FALSE(menu.IsOpened());
  // The tap after the pause was the first of a new series, so three more make four.
  for (int tap = 0; tap < 3; ++tap) t.Click("DebugInvisibleButton");
  t.Until([&] { return menu.IsOpened(); });
  t.Click("Tabs/Close");
  EXPECT_FALSE(menu.IsOpened());
}

TEST_F(DebugMenuTest, ShowsAndChangesValuesWithinTheirRange) {
  int32_t coins = 5;
  bool isFree = false;
  std::string name = "Maya";
  auto kind = WildcardKind::Common;
  int strikes = 0;
  const Category first{"First", 1}, second{"Second", 2};
  // Declared after the variables its lines point to, so the page is gone before they are.
  const core::Connection page =
      Add({"Page",
           {Number("Coins", second, {0, 100, 40}, &coins), Switch("Free", first, &isFree),
            Line("Name", first, &name), Choice("Kind", first, &kind),
            Action("Strike", first, [&] { ++strikes; })}});
  InternalRudaraDebugMenu menu;
  Open(menu, "Page");
  t.Click("Coins/More");
  // The range is least, greatest and step: 5 + 40 = 45, then 85, and 125 is held to 100.
  EXPECT_EQ(coins, 45);
  t.Click("Coins/More");
  t.Click("Coins/More");
  EXPECT_EQ(coins, 100);
  // Typed numbers are held to the range as well, so -3 becomes 0; "nan" and "many" leave coins at
  // 0.
  for (const auto& [typed, expected] : {std::pair("7", 7), {"-3", 0}, {"nan", 0}, {"many", 0}}) {
    t.Click("Coins/Value");
    // Four presses are enough to clear the field, since the longest value here is 100.
    for (int i = 0; i < 4; ++i) t.Press(input::Key::Backspace);
    t.Type(typed);
    t.Press(input::Key::Return);
    t.Step();
    EXPECT_EQ(coins, expected) << typed;
  }
  coins = 12;  // changed elsewhere
  t.Step();
  EXPECT_EQ(t.Read("Coins/Value"), "12");

  t.Click("Free/Value");
  EXPECT_TRUE(isFree);
  t.Click("Kind/Next");
  EXPECT_EQ(kind, WildcardKind::Rare);
  t.Click("Strike");
  EXPECT_EQ(strikes, 1);
  // Categories set the order on the page: Strike belongs to the first one and stands higher,
  // although Coins was listed before it.
  EXPECT_GT(t.Find("Strike").Position().y, t.Find("Coins").Position().y);
}

TEST_F(DebugMenuTest, PagesComeAndGo) {
  InternalRudaraDebugMenu menu;
  menu.Show(InternalRudaraDebugMenu::Tab::Menu);
  // Added while the menu is already open, so the list of pages has to follow the change.
  core::Connection page = Add({"Ball flight", {}});
  t.Step();
  EXPECT_TRUE(t.Shown("Ball flight"));
  page.Disconnect();
  EXPECT_FALSE(t.Shown("Ball flight"));
}

TEST_F(DebugMenuTest, KeepsTheLastLinesOfAllThreads) {
  logging::Capture quiet;
  LogHistory history;
  logging::Warning("Match {matchId} took {seconds:0.0} s", {"7f3a", 1.25});
  // Joined before the history is read, so the line from the other thread is certain to be there.
  std::thread([] { logging::Error(core::InvalidOperation("closed"), "No connection"); }).join();
  ASSERT_EQ(history.Lines().size(), 2u);
  // The format after the colon does not round the value: 1.25 stays as it is.
  EXPECT_EQ(history.Lines()[0].message, "Match 7f3a took 1.25 s");
  EXPECT_EQ(history.Lines()[0].stackTrace, "");
  EXPECT_NE(history.Lines()[1].stackTrace.find("closed"), std::string::npos);
  for (size_t i = 0; i < LogHistory::Most; ++i) logging::Warning("line " + std::to_string(i));
  EXPECT_EQ(history.Lines().size(), LogHistory::Most);
  EXPECT_EQ(history.Lines().front().message, "line 0");
}

TEST_F(DebugMenuTest, CountsFramesWhereTheyAreWanted) {
  InternalRudaraDebugMenu menu;
  t.Step();
  EXPECT_FALSE(t.Shown("Fps"));
  InternalRudaraDebugMenu::ToggleFps();
  // Frames of 0.02 s make 50 per second; 60 of them cover 1.2 s.
  core::Frame::Step(0.02, 60);
  EXPECT_EQ(t.Read("Fps"), "50.00");
  InternalRudaraDebugMenu::ToggleFps();
  // Switching the counter off removes the key instead of storing false.
  EXPECT_FALSE(core::Preferences::Has("Qel.Core.Debug.VisibleFps"));
}

}  // namespace
