#include "devtools/developer_menu.h"
#include "engine/core/log.h"
#include "engine/ui/button.h"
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
  // Home has pages, too.
  static std::string PathOf(const std::string& option) {
    return "DebugMenu/Window/Page/view/content/" + option;
  }
  const std::shared_ptr<DeveloperMenu> menu = core::Make<DeveloperMenu>();
};

TEST_F(PopupsCheatTest, EachButtonShowsItsPopupOrSaysWhyNot) {
  const std::vector<Page> pages = Pages(Place::Menu);
  int shown = 0;
  for (const Option& option : std::ranges::find(pages, "Popups", &Page::name)->options) {
    if (option.name == "Trigger Popup Tool" || !Open(option.name)) continue;
    SCOPED_TRACE(option.name);
    logging::Capture log(logging::Level::Error);
    t.Click(PathOf(option.name));
    menu->Menu().Hide();
    const auto says = [&] { return t.Shown("ShortLivedMessage"); };
    EXPECT_NO_THROW(t.Until([&] { return hub->Presenting() || says(); }, 5));
    t.Step(0.5);
    shown += hub->Presenting();
    for (const std::string& line : log.Lines())  // the back end may complain: it knows of no such tournament
      EXPECT_EQ(line.find("\"@x\""), std::string::npos) << line;
    for (int stacked = 0; hub->Presenting() && stacked < 5; ++stacked) {
      hub->TopPresentedViewController().SelfDismiss();
      t.Step(0.2);
    }
    ASSERT_FALSE(hub->Presenting());
    t.Until([&] { return !says(); }, 5);
  }
  EXPECT_GT(shown, 20);
}

}  // namespace
}  // namespace devtools
