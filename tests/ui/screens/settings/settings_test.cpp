#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/text.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "liveops/api/i_automated_navigation.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_sync_client.h"
#include "metagame/session_clients.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/screen_reports.h"
#include "ui/screens/tutorial/storyboard.h"
#include "ui/support/customer_support.h"

namespace ui {
namespace {

struct SettingsTest : HubTest {
  explicit SettingsTest(const std::string& player = "seasoned_player") : HubTest(player) {
    services->RestartGame = [this] { ++restarts; };
  }
  void ShowSettings() {
    Show();
    services->AutomatedNavigation->Execute({"features", "settings"});
    t.Until([&] { return t.Shown("SettingsView"); });
    t.Step(1);
  }
  static void SignIn(const char* name) {  // signs in to Google Play on this device
    const std::string account =
        R"({"GooglePlayGames":{"id":"@","name":"@","token":"test:@","accessToken":"@"}})";
    core::ReplaceFile(core::Folders::Data() / "device-accounts.json", core::Replace(account, "@", name));
  }
  std::string PopupText() const {
    std::string all;
    for (const Text* text : t.Find("GenericPopupView").GetObject().GetAllInChildren<Text>())
      all += text->GetText() + "|";
    return all;
  }
  int restarts = 0;
};

TEST_F(SettingsTest, ACodeIsWorthSomethingOnce) {
  ShowSettings();
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  const int64_t coins = player.SoftCurrency(), gems = player.HardCurrency();
  const auto enter = [&] {
    t.Click("settings_redeem_code_label");
    t.Step(1);
    t.Click("RedeemCodeView/Field");
    t.Type("welcome");
    t.Click("RedeemCodeView/Apply");
  };
  enter();
  t.Until([&] { return t.Shown("RedeemCodeRewardView/Collect"); }, 600);
  t.Step(1);
  t.Click("RedeemCodeRewardView/Collect");
  t.Until([&] { return !t.Shown("RedeemCodeView"); }, 10);  // closes once all rewards have arrived
  EXPECT_EQ(player.SoftCurrency(), coins + 500);
  EXPECT_EQ(player.HardCurrency(), gems + 10);
  enter();
  t.Until([&] { return t.Shown("GenericPopupView"); }, 600);
  EXPECT_TRUE(PopupText().find("You have already used this code.") != std::string::npos) << PopupText();
}

TEST_F(SettingsTest, TheFirstLinkBringsABag) {
  SignIn("Ana");
  ShowSettings();
  EXPECT_FALSE(t.Shown("Facebook"));  // this device has no login for it
  EXPECT_EQ(t.Read("Google Play Games/Option"), "Link");
  t.Click("Google Play Games/Option");  // clicks the option, because in the middle of the line there is help
  t.Until([&] { return t.Shown("BagOpenView"); }, 600);
  EXPECT_TRUE(
      services->Clients->Sync->IsSynced(metagame::MetagameSyncProviderType::MetagameSyncProviderGooglePlay));
}

TEST_F(SettingsTest, ALoginAndItsPresentAreReportedOneAfterTheOther) {
  const ScreenReports reports(*services);
  const auto all = [&] { return reports.Of("SyncWithFacebook", {"Successful", "NewLink"}); };
  core::ReplaceFile(core::Folders::Data() / "device-accounts.json",
                    R"({"Facebook":{"id":"f-1","name":"Ana"}})");
  ShowSettings();
  t.Click("Facebook");
  t.Until([&] { return t.Shown("BagOpenView"); }, 600);
  EXPECT_EQ(all(), "True False, ");
  t.Until(
      [&] {
        if (t.Shown("BagOpenView/Background")) t.Get<Button>("BagOpenView/Background").Clicked();
        return !t.Shown("BagOpenView");
      },
      120);
  EXPECT_EQ(all(), "True False, True True, ");
  hub->Context()->Wallet->SetVisible(false);  // leaves only the settings' own, which counts coins and gems
  EXPECT_TRUE(t.Shown("WalletView"));
  t.Until([&] { return !t.Shown("WalletView"); }, 10);
}

// English with the word "booster" is a language of its own, but is shown as English.
TEST_F(SettingsTest, AChoiceThatStaysTheSameChangesNothing) {
  Localization::SetPreferredLanguageAsync(std::string(kBoosterWording)).Forget();
  ShowSettings();
  for (const char* menu : {"settings_language_label", "settings_graphics_label"}) {
    t.Click(menu);
    t.Step(1);
    t.Click("SettingsContextMenu/Close");
    t.Until([&] { return !t.Shown("SettingsContextMenu"); });
    t.Step(0.5);
  }
  EXPECT_EQ(restarts, 0);
}

TEST_F(SettingsTest, TheHelpCentreSpeaksTheChosenLanguage) {
  support::DefaultCustomerSupport::Initialize();
  ShowSettings();
  t.Click("settings_language_label");
  t.Step(1);
  t.Click("SettingsContextMenu/Option1");
  t.Click("SettingsContextMenu/Close");
  t.Until([&] { return restarts == 1; });
  support::DefaultCustomerSupport::ShowHelpCenter();
  EXPECT_EQ(t.Read("HelpCenter/contact"), Localizer::Localize("usdk_contact_us").Text);
  EXPECT_NE(t.Read("HelpCenter/contact"), "Contact us");
  support::DefaultCustomerSupport::Reset();
}

struct NewPlayersSettingsTest : SettingsTest {
  NewPlayersSettingsTest() : SettingsTest("new_player") {}
};

// Players whose login has no game are told so, and may try another one.
TEST_F(NewPlayersSettingsTest, TheLoginScreenFindsGamesAndMakesNone) {
  SignIn("Ben");
  Show();
  const CoachMessage welcome{.Text = Localizer::Localize("tap_to_continue")};
  StoryboardPresenter::Begin(services, *hub).AfterIntro(welcome, /*canSkip=*/true).Run();
  t.Until([&] { return t.Shown("RecoverAccount"); });
  for (const char* step : {"RecoverAccount", "LoginScreenView/Back", "RecoverAccount"}) {
    t.Step(1);
    t.Click(step);
  }
  t.Step(1);
  t.Click("LoginScreenView/Google Play Games");
  t.Until([&] { return t.Shown("GenericPopupView"); }, 600);
  EXPECT_TRUE(PopupText().find("No game is linked") != std::string::npos) << PopupText();
  t.Step(1);
  t.Click("GenericPopupView/Button1");
  t.Step(1);

  metagame::OnlinePlayer ben(core::Environment::At("metagame").port);
  const auto linking = ben.queue->RequestAsync(
      "metagame.accountsHandler.linkGooglePlayAccount",
      json::Object({{"providerUserId", "Ben"}, {"providerUserToken", "test:Ben"}, {"requestPrize", false}}));
  t.Until([&] { return linking.IsEnded(); }, 600);
  t.Click("LoginScreenView/Google Play Games");
  t.Click("LoginScreenView/Back");  // the player closes the screen before the answer arrives
  t.Until([&] { return restarts == 1; }, 600);
}

}  // namespace
}  // namespace ui
