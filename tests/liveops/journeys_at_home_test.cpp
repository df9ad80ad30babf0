#include "foundation/modules/mailbox.h"
#include "liveops/api/i_mailbox.h"
#include "liveops/rudara_liveops_tools.h"
#include "platform/orvane_platform.h"
#include "ui/screens/mainhub/hub_test.h"

namespace liveops {
namespace {

struct JourneysAtHomeTest : ui::HubTest {
  std::string Wins() const {  // of all players together, as the events' page shows them
    for (const auto& [name, value] : services->Mailbox->Events()->GetParams())
      if (name == "count_wins") return value;
    return "";
  }
};

// Plays the journeys that come with the game, from the win to the popup.
TEST_F(JourneysAtHomeTest, TheTenthWinIsCongratulatedOnce) {
  const auto tools = std::dynamic_pointer_cast<RudaraLiveopsTools>(services->LiveopsTools);
  Show();
  tools->UnblockPopups();
  t.Until([&] { return Wins() == "0"; }, 70);
  for (int win = 1; win <= 11; ++win) {
    tools->SetToolsActive(false);  // as during matches
    services->OrvanePlatform->Analytics->SendEvent("WonMatch");
    t.Step(1);
    EXPECT_EQ(Wins(), std::to_string(win - 1));
    tools->SetToolsActive(true);
    t.Until([&] { return Wins() == std::to_string(win); });
    if (win == 10) {
      t.Until([&] { return t.Shown("Popup canvas"); }, 20);
      tools->PopupTool()->HidePopup();
    }
    t.Step(1);
    EXPECT_FALSE(t.Shown("Popup canvas")) << win;
  }
  t.Step(30);
  EXPECT_FALSE(t.Shown("Popup canvas"));
}

}  // namespace
}  // namespace liveops
