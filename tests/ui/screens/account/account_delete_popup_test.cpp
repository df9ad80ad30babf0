#include "ui/screens/account/account_delete_popup.h"

#include "engine/core/application.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/preferences.h"
#include "engine/core/until.h"
#include "platform/notifications/notification_center.h"
#include "platform/orvane_platform.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/support/support_window.h"

namespace ui {

// The player may close the game before the new account has loaded, or give the device away.
TEST_F(HubTest, ADeletedAccountLeavesNothingOnTheDevice) {
  const auto reminders = [] {
    return json::ParseFile(core::Folders::Data() / "notifications.json")["notifications"].Size();
  };
  services->OrvanePlatform->NotificationCenter->RequestAuthorization();
  core::Application::SetPaused(true);
  core::Application::SetPaused(false);
  ASSERT_GT(reminders(), 0u);
  core::Preferences::SetText("Support.UserName", "Ann");
  core::Preferences::SetText("Support.UserEmail", "ann@example.com");

  bool hasRestarted = false;
  services->RestartGame = [&] {
    hasRestarted = true;
    EXPECT_EQ(reminders(), 0u);
  };
  Show();
  hub->PresentViewController(CreateAccountDeletePopupViewController(services));
  t.Step(1);
  t.Click("AccountDeletePopupView/Proceed");
  t.Step(1);
  for (const char* loss : {"delete_account_progress", "delete_account_purchases", "delete_account_final"})
    t.Click(loss);
  t.Click("AccountDeletePopupView/Delete");
  ASSERT_TRUE(core::testing::Until([&] { return hasRestarted; }, [] { core::Frame::Step(0.02); }));
  const support::SupportWindow window;
  EXPECT_EQ(window.GetUserName() + window.GetUserEmail(), "");
}

}  // namespace ui
