#include "configuration/runtime_configuration.h"
#include "devtools/developer_menu.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/ui/button.h"
#include "session/remote_settings.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/tournament/sample_tournaments.h"

namespace devtools {
namespace {

struct PopupsCheatTest : ui::HubTest {
  PopupsCheatTest() {
    ui::EnterTournament(services, {.Hour = ui::SampleTournament::Ended}, 1);
    Show();
    menu->SetupSession(services);
  }
  ui::Button* Open(const std::string& name) {
    menu->Menu().Show();
    menu->Menu().ShowPage("Popups");
    t.Step();
    return t.Find(PathOf(name)).GetObject().Get<ui::Button>();
  }
  // Begins at the menu, because the home screen has pages, too.
  static std::string PathOf(const std::string& option) {
    return "DebugMenu/Window/Page/view/content/" + option;
  }
  const std::shared_ptr<DeveloperMenu> menu = core::Make<DeveloperMenu>();
};

TEST_F(PopupsCheatTest, EachButtonShowsItsPopupOrSaysWhyNot) {
  const std::vector<Page> pages = Pages(Place::Menu);
  const auto press = [this](const std::string& name) {
    logging::Capture log(logging::Level::Error);
    t.Click(PathOf(name));
    menu->Menu().Hide();
    const auto says = [&] { return t.Shown("ShortLivedMessage"); };
    EXPECT_NO_THROW(t.Until([&] { return hub->Presenting() || says(); }, 5));
    t.Step(0.5);
    const bool shows = hub->Presenting();
    // The back end may log that it doesn't know the sample tournament.
    for (const std::string& line : log.Lines()) EXPECT_EQ(line.find("\"@x\""), std::string::npos) << line;
    for (int stacked = 0; hub->Presenting() && stacked < 5; ++stacked) {
      hub->TopPresentedViewController().SelfDismiss();
      t.Step(0.2);
    }
    EXPECT_FALSE(hub->Presenting());
    t.Until([&] { return !says(); }, 5);
    return shows;
  };
  int shown = 0;
  for (const Option& option : std::ranges::find(pages, "Popups", &Page::name)->options) {
    if (option.category.name == "Liveops" || !Open(option.name)) continue;
    SCOPED_TRACE(option.name);
    shown += press(option.name);
    ASSERT_FALSE(hub->Presenting());
  }
  EXPECT_GT(shown, 20);
  for (const char* again : {"Show Bullseye Welcome", "Previous Season Rewards"}) {
    Open(again);
    EXPECT_TRUE(press(again)) << again;
  }
}

TEST_F(PopupsCheatTest, PopupsOfATagShowOneAfterTheOther) {
  const auto stillToCome = [this] {
    Open("Still to come");
    const std::string count = t.Read(PathOf("Still to come/Value"));
    menu->Menu().Hide();
    return count;
  };
  Open("Show popups with this tag");
  t.Click(PathOf("Show popups with this tag"));
  menu->Menu().Hide();
  for (const char* left : {"1", "0"}) {
    t.Until([&] { return t.Shown("Popup canvas"); }, 10);
    EXPECT_EQ(stillToCome(), left);
    t.Step(4);  // the gem rush can't be closed at once
    t.Click("Popup canvas/a");
    EXPECT_FALSE(t.Shown("Popup canvas"));
  }
}

TEST_F(PopupsCheatTest, DevelopersReadTheRemoteConfigurationThatHolds) {
  menu->Menu().Show();
  menu->Menu().ShowPage("Remote configuration");
  t.Step();
  EXPECT_EQ(json::Parse(t.Read(PathOf("RemoteConfiguration"))),
            json::From(session::Settings()->RemoteConfiguration()));
}

}  // namespace
}  // namespace devtools
