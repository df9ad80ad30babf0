#include "ui/screens/mainhub/account_conflicts.h"

#include "engine/core/environment.h"
#include "engine/core/text.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/metagame_sync_client.h"
#include "metagame/session_caches.h"
#include "metagame/session_clients.h"
#include "ui/screens/mainhub/hub_test.h"

namespace ui {
namespace {

constexpr auto GooglePlay = metagame::MetagameSyncProviderType::MetagameSyncProviderGooglePlay;

// A player who hasn't chosen a name yet. Ana's Google Play account is linked to this game.
struct AccountConflictsTest : HubTest {
  AccountConflictsTest() : HubTest("new_player") {
    Link(*services->ClientQueue, "Ana");
    const json::Value answer = Ask(*services->ClientQueue, "metagame.playerHandler.getPlayer");
    metagame::UpdatePlayerCache(*services->Caches, answer["player"]);
  }
  json::Value Ask(net::IMetagameAsyncClientQueue& queue, const std::string& route,
                  const json::Value& wish = json::Object()) {
    const auto request = queue.RequestAsync(route, wish);
    t.Until([&] { return request.IsEnded(); }, 600);
    return request.Get();
  }
  void Link(net::IMetagameAsyncClientQueue& queue, const std::string& name) {
    Ask(queue, "metagame.accountsHandler.linkGooglePlayAccount",
        json::Object(
            {{"providerUserId", name}, {"providerUserToken", "test:" + name}, {"requestPrize", false}}));
  }
  static void SignIn(const char* name) {  // signs in to Google Play on this device
    const std::string account =
        R"({"GooglePlayGames":{"id":"@","name":"@","token":"test:@","accessToken":"@"}})";
    core::ReplaceFile(core::Folders::Data() / "device-accounts.json", core::Replace(account, "@", name));
  }
};

TEST_F(AccountConflictsTest, ThePlayerGetsTheNameOfTheLogin) {
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  ASSERT_FALSE(player.HasSetName());
  SignIn("Ana");
  Show();
  t.Until([&] { return player.Name() == "Ana"; }, 600);
  EXPECT_FALSE(t.Shown("AccountSyncPopupView"));
}

TEST_F(AccountConflictsTest, APlayerWhoseLoginHasAnotherGameIsAskedAtHome) {
  metagame::OnlinePlayer ben(core::Environment::At("metagame").port);
  Link(*ben.queue, "Ben");
  bool hasRestarted = false;
  services->RestartGame = [&] { hasRestarted = true; };
  SignIn("Ben");
  Show();
  hub->Show(MainHubTab::Champions);
  t.Until([&] { return services->Clients->Sync->IsLogged(GooglePlay); }, 600);
  // Waits for earlier requests, among them the one that finds out that this login belongs to Ben's game.
  Ask(*services->ClientQueue, "metagame.playerHandler.getPlayer");
  t.Step(1);
  EXPECT_FALSE(t.Shown("AccountSyncPopupView"));
  hub->Show(MainHubTab::MainMenu);
  hub->PresentViewController(MakeScreen("Bag"));
  t.Step(1);
  hub->DismissPresentedViewController(true);
  EXPECT_FALSE(hub->Presenting()) << "the question would come over the next bag";
  t.Until([&] { return t.Shown("AccountSyncPopupView"); });
  t.Step(1);
  t.Click("AccountSyncPopupView/Right");
  t.Until([&] { return hasRestarted; });
}

// A prize wheel's free spin may replace the hub before it asks which game to play.
TEST_F(AccountConflictsTest, ANewHubAsksAboutAConflictThatTheLastOneFound) {
  metagame::OnlinePlayer ben(core::Environment::At("metagame").port);
  Link(*ben.queue, "Ben");
  SignIn("Ben");
  Show();
  hub->Show(MainHubTab::Champions);
  t.Until([&] { return !services->HubRequests->AccountConflicts.empty(); }, 600);
  Show();
  t.Until([&] { return t.Shown("AccountSyncPopupView"); }, 5);
}

}  // namespace
}  // namespace ui
