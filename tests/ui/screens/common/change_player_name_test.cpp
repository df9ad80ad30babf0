#include "ui/screens/common/change_player_name.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/device/secret_store.h"
#include "engine/ui/button.h"
#include "engine/ui/driver.h"
#include "engine/ui/input_field.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_player_client.h"
#include "metagame/player/metagame_sync_client.h"
#include "metagame/player/player.h"
#include "metagame/session_clients.h"
#include "platform/orvane_platform_builder.h"
#include "ui/art/icons.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localization.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/sample_services.h"

namespace ui {
namespace {

struct ChangePlayerNameTest : metagame::OnlineTest {
  ChangePlayerNameTest() {
    art::ProvideIcons();
    Localization::SetPreferredLanguageAsync("en").Forget();
    StartBackend();
    me = std::make_unique<metagame::OnlinePlayer>(*backend);
    services = SampleServices("new_player");
    services->MetagameClient = me->client;
    services->ClientQueue = me->queue;
    services->Wireframe->PresentViewController(screen);
  }
  ~ChangePlayerNameTest() override {
    services->Wireframe->Destroy();
    Localization::Reset();
  }
  void Open(NameChangeOccasion occasion = NameChangeOccasion::Profile) {
    const auto popup = CreateChangePlayerNameViewController(
        services, std::make_shared<NullWalletViewController>(), occasion);
    closing = popup->Closed.Add([this] { ++closed; });
    screen->PresentViewController(popup);
    t.Step(1);
  }
  void Write(std::string_view name) {
    t.Get<InputField>("Field").SetValue("");
    t.Click("Field");
    t.Type(name);
  }
  bool CanConfirm() const { return t.Get<Button>("Confirm").IsInteractable(); }

  Driver t;
  std::unique_ptr<metagame::OnlinePlayer> me;
  std::shared_ptr<ClientServices> services;
  const std::shared_ptr<GenericPopupViewController> screen = core::Make<GenericPopupViewController>();
  int closed = 0;
  core::Connection closing;
};

TEST_F(ChangePlayerNameTest, TheFirstNameIsFreeAndTheNextTakesGems) {
  Open();
  const auto caret = [&] { return t.Get<InputField>("Field").caret->GetTransform().LocalPosition(); };
  const core::Vector3 empty = caret();
  Write("Al");
  t.Press(input::Key::Home);
  EXPECT_NEAR(Distance(caret(), empty), 0, 0.1f);  // where the text begins
  t.Press(input::Key::End);
  EXPECT_FALSE(CanConfirm());
  Write(" M@ya! ");
  EXPECT_EQ(t.Read("Field"), "Mya");
  t.Click("Confirm");
  ASSERT_TRUE(Until([&] { return closed == 1; }));
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  EXPECT_EQ(std::pair(player.Name(), player.HardCurrency()), std::pair(std::string("Mya"), 100));

  Open();
  EXPECT_FALSE(CanConfirm());  // the name hasn't changed
  EXPECT_EQ(t.Read("Confirm"), "<sprite name=\"gem\"> 100");
  Write("Elevenchars");
  EXPECT_EQ(t.Read("Field"), "Elevenchar");
  t.Click("Confirm");
  ASSERT_TRUE(Until([&] { return closed == 2; }));
  EXPECT_EQ(std::pair(player.Name(), player.HardCurrency()), std::pair(std::string("Elevenchar"), 0));

  Open();
  Write("Ana");
  t.Click("Confirm");  // opens an offer for gems, and sends nothing
  t.Step(1);
  EXPECT_EQ(player.Name(), "Elevenchar");
  EXPECT_TRUE(CanConfirm());
}

TEST_F(ChangePlayerNameTest, ProposesTheNameOfALinkedLogin) {
  core::ReplaceFile(core::Folders::Data() / "device-accounts.json",
                    R"({"GooglePlayGames":{"id":"g-1","name":"Ana the Great!","token":"test:g-1"}})");
  services->OrvanePlatform->Dispose();  // only one platform can exist at a time
  const auto platform = platform::OrvanePlatformBuilder({.ProjectId = "courtfall"},
                                                        device::MakeSecretStore(core::Folders::Data()))
                            .WithCustomStoragePath(core::Folders::Data())
                            .Build();
  const auto clients = std::make_shared<metagame::SessionClients>();
  clients->Sync = core::Make<metagame::MetagameSyncClient>(
      metagame::IMetagameSyncProvider::Services{me->client, me->queue, platform,
                                                services->Caches->PlayerCache, services->Configuration},
      std::make_shared<metagame::Player>("server", me->accessToken, me->id), services->Analytics);
  services->Clients = clients;
  Open();
  EXPECT_EQ(t.Read("Field"), "AnatheGr");
  platform->Dispose();
}

TEST_F(ChangePlayerNameTest, PlayersWhoSkippedTheTutorialAreAskedOnceAndMayDecline) {
  using enum metagame::MetagamePlayerCache::Seen;
  Open(NameChangeOccasion::SkippedTutorial);
  EXPECT_FALSE(services->Caches->PlayerCache->HasSeen(AfterSkipTutorialChangeNamePopup));
  t.Click("ChangePlayerNameView/Close");
  t.Until([&] { return closed == 1; });
  EXPECT_TRUE(services->Caches->PlayerCache->HasSeen(AfterSkipTutorialChangeNamePopup));
}

TEST_F(ChangePlayerNameTest, AfterAFailureThePlayerTriesAgain) {
  const logging::Capture log;
  Open();
  Write("Mya");
  me->account->data.Set("changeNameCount", 5);  // now the change costs more than the player has
  me->account->data.Set("balances", json::Object({{"softCurrency", 0}, {"hardCurrency", 0}}));
  t.Click("Confirm");
  EXPECT_FALSE(CanConfirm());
  t.Get<Button>("ChangePlayerNameView/Close").Clicked();  // has no effect until the back end answers
  ASSERT_TRUE(Until([&] { return CanConfirm(); }));
  EXPECT_EQ(closed, 0);
}

}  // namespace
}  // namespace ui
