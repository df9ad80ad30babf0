/*
 * Links game accounts to sign-in services and moves them between devices, with a local back end
 * that also plays the platform. Each Device has its own folder, player, cache and sync client,
 * while the accounts signed in on the devices come from one shared JSON file that SignIn replaces.
 * Tests write that file, log in or synchronize through the sync client or a single provider, and
 * then compare the outcome with the player, the cache or the back end. The fixture points the
 * platform address at the local port and restores it at the end.
 */
#include "metagame/player/metagame_sync_client.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/device/secret_store.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/player/player.h"
#include "platform/identity/facebook_sdk.h"
#include "platform/orvane_platform_builder.h"

namespace metagame {
namespace {

constexpr auto GooglePlay = MetagameSyncProviderType::MetagameSyncProviderGooglePlay,
               Google = MetagameSyncProviderType::MetagameSyncProviderGoogleSignIn;

class MetagameSyncClientTest : public OnlineTest {
 protected:
  // A device with its own data folder and a freshly installed game.
  struct Device {
    // Both the secret store and the platform's storage lie in the folder called name, so two
    // devices with different names share no stored logins, and a later device with the same name
    // finds what the earlier one left. The sync client is made after the cache because it takes it
    // as a service, and Load comes last because it fills that cache.
    Device(backend::Backend& backend, const std::string& name)
        : online(backend),
          player(std::make_shared<Player>("server", online.accessToken, online.id)),
          platform(platform::OrvanePlatformBuilder({.ProjectId = "courtfall"},
                                                   device::MakeSecretStore(core::Folders::Data() / name))
                       .WithCustomStoragePath(core::Folders::Data() / name)
                       .Build()) {
      const MetagameConfigCollection& configs = backend.GetServices().documents.Configs();
      cache = std::make_shared<MetagamePlayerCache>(
          player, std::make_shared<NullLifetimeEvents>(),
          MetagamePlayerCache::Configs{configs.TourConfig, configs.PacksConfig, nullptr}, configuration);
      sync = core::Make<MetagameSyncClient>(
          IMetagameSyncProvider::Services{online.client, online.queue, platform, cache, configuration},
          player, std::make_shared<analytics::RudaraAnalytics>());
      Load();
    }
    ~Device() { platform->Dispose(); }
    void Load() { cache->UpdateCache(Ask("metagame.playerHandler.getPlayer")["player"]); }
    // Goes past the order of the queue and waits for the answer, so the caller can use the result
    // in the next line.
    json::Value Ask(const std::string& route, const json::Value& wish = json::Object()) {
      return Wait(online.queue->RequestOffQueueAsync(route, wish));
    }

    std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
        std::make_shared<configuration::ReleaseRuntimeConfiguration>();
    OnlinePlayer online;
    std::shared_ptr<Player> player;
    std::shared_ptr<platform::IOrvanePlatform> platform;
    std::shared_ptr<MetagamePlayerCache> cache;
    std::shared_ptr<MetagameSyncClient> sync;
  };

  // The back end has to run before its port can be asked for. Devices get existing folders, and an
  // account is signed in before a test makes its first device.
  MetagameSyncClientTest() {
    StartBackend();
    core::Environment::Set("platform", {"platform.localhost", backend->PlatformPort()});
    for (const char* device : {"ana", "ben"})
      std::filesystem::create_directories(core::Folders::Data() / device);
    SignIn(R"({"GooglePlayGames":{"id":"g-1","name":"Ana","token":"test:g-1","accessToken":"a1"}})");
  }
  // The environment is shared by the whole process, so without this the tests that follow would
  // look for the platform at a port that is gone.
  ~MetagameSyncClientTest() override { core::Environment::Set("platform", _usual); }

  // Replaces the whole file, so a service that the new text leaves out has no account any more.
  static void SignIn(const std::string& accounts) {
    core::ReplaceFile(core::Folders::Data() / "device-accounts.json", accounts);
  }

 private:
  // Initialized before the constructor's body runs, so it holds the address from before the
  // change.
  const core::Environment::Address _usual = core::Environment::At("platform");
};

TEST_F(MetagameSyncClientTest, ASecondDeviceFindsTheAccountAndTakesItOver) {
  std::string anas, token;
  {
    Device ana(*backend, "ana");
    // Copied out because the device is gone when the second one needs them for comparison.
    anas = ana.online.id, token = ana.online.accessToken;
    ana.Ask("metagame.playerHandler.changeName", json::Object({{"name", "Ana"}, {"useGems", false}}));
    const SyncResult linked = Wait(ana.sync->SyncAccount(GooglePlay, true, true));
    ASSERT_EQ(linked.Outcome, SyncOutcome::Linked) << linked.Code;
    EXPECT_EQ(linked.UserName, "Ana");
    const json::Value bag = linked.Reply.At("pendingChests").Items()[0];
    EXPECT_EQ(bag["subType"].Text(), "gold");
    EXPECT_EQ(bag["rewardOrigin"].Text(), "accountLink");
    EXPECT_TRUE(ana.sync->IsSynced(GooglePlay));
    // Linking the same account again finds it instead of linking it once more.
    EXPECT_EQ(Wait(ana.sync->SyncAccount(GooglePlay, true, true)).Outcome, SyncOutcome::Found);
  }
  Device ben(*backend, "ben");
  const SyncResult conflict = Wait(ben.sync->SyncAccount(GooglePlay, true, true));
  ASSERT_EQ(conflict.Outcome, SyncOutcome::Conflict) << conflict.Code;
  EXPECT_EQ(conflict.Accounts[0].Name, "Ana");
  EXPECT_EQ(conflict.Accounts[0].PublicId, anas);
  // A conflict only reports the other account. The second device keeps its own player until it
  // asks for the recovery below.
  EXPECT_EQ(ben.player->PublicId(), ben.online.id);

  ASSERT_EQ(Wait(ben.sync->ForceRecoverAccount(GooglePlay)).Outcome, SyncOutcome::Found);
  EXPECT_EQ(ben.player->PublicId(), anas);
  // The recovery gave the player object another token, but the connection was opened for Ben's own
  // game. It has to authenticate again before Load can bring Ana's data.
  const json::Value login = json::Object({{"accessToken", ben.player->AccessToken()}});
  ben.Ask("metagame.playerHandler.authenticate", login);
  ben.Load();
  EXPECT_EQ(ben.cache->Name(), "Ana");
  EXPECT_TRUE(backend->GetServices().players.FindByToken(token)) << "the first device is still in";
}

// A player who already has another game would give it up for one that only shows the ban.
TEST_F(MetagameSyncClientTest, PlayersAreNotOfferedABannedAccount) {
  const logging::Capture log;
  {
    Device ana(*backend, "ana");
    ASSERT_EQ(Wait(ana.sync->SyncAccount(GooglePlay, false, true)).Outcome, SyncOutcome::Linked);
    // An hour ahead by the back end's clock, so the ban is in force when the second device asks.
    const std::string until = backend->GetServices().clock.TimestampIn(3600);
    ana.online.account->data.Set("ban", json::Object({{"until", until}, {"reason", "insults"}}));
  }
  Device ben(*backend, "ben");
  const SyncResult refused = Wait(ben.sync->SyncAccount(GooglePlay, false, true));
  // Without the ban this would be a conflict that offers the account, as in the test above.
  EXPECT_EQ(refused.Outcome, SyncOutcome::Failed);
  EXPECT_EQ(refused.Code, "DOZ-403");
}

TEST_F(MetagameSyncClientTest, NobodyGetsAnAccountByAnothersToken) {
  const logging::Capture log;
  Device ana(*backend, "ana");
  ASSERT_EQ(Wait(ana.sync->SyncAccount(GooglePlay, false, true)).Outcome, SyncOutcome::Linked);
  // The id belongs to the linked account, but the token was issued for g-2. The back end has to
  // compare the two and refuse.
  const auto theft = ana.online.queue->RequestOffQueueAsync(
      "metagame.accountsHandler.getPlayerCredentialsWithGooglePlay",
      json::Object({{"providerUserId", "g-1"}, {"providerUserToken", "test:g-2"}}));
  ASSERT_TRUE(Until([&] { return theft.IsEnded(); }));
  EXPECT_TRUE(theft.HasFailed());
}

// Drives the providers directly, since they report that they are not enabled. Each one first gives
// its own error code without an account, then links and finds the player.
TEST_F(MetagameSyncClientTest, ApplesServicesAreReadyThoughTheyAreOff) {
  using enum MetagameSyncProviderType;
  const logging::Capture log;
  auto ana = std::make_unique<Device>(*backend, "ana");
  const std::pair<MetagameSyncProviderType, std::string> services[] = {
      {MetagameSyncProviderGameCenter, "GC-400"}, {MetagameSyncProviderAppleId, "APL-001"}};
  for (const auto& [type, error] : services) {
    IMetagameSyncProvider& provider = ana->sync->GetProviderByType(type);
    EXPECT_FALSE(provider.IsEnabled());
    SignIn("{}");
    provider.Initialize();
    EXPECT_EQ(*Wait(provider.GetPlayer()).Error, error);
    SignIn(
        R"({"GameCenter": {"id": "c-1", "token": "test:c-1"}, "SignInWithApple": {"id": "a-1", "token": "test:a-1"}})");
    // The file has changed since the last call, and the provider reads the account anew here.
    provider.Initialize();
    EXPECT_TRUE(Wait(provider.SyncPlayer(false)).Value);
    EXPECT_EQ(Wait(provider.GetPlayer()).Value->at(0).PublicId, ana->online.id);
    ana->cache->SetSyncProviderId(type, provider.GetLoggedId());
  }
  // Apple sends the token only once. It is valid until the player revokes it.
  ana.reset();
  // The folder is the same as before, so the secrets saved by the first device are there. The
  // cache is new, which is why the id is set by hand.
  Device again(*backend, "ana");
  again.cache->SetSyncProviderId(MetagameSyncProviderAppleId, "a-1");
  IMetagameSyncProvider& apple = again.sync->GetProviderByType(MetagameSyncProviderAppleId);
  apple.Initialize();
  EXPECT_EQ(Wait(apple.GetAccessToken()), "test:a-1");
  SignIn(R"({"SignInWithApple": {"id": "a-1", "next": "Revoked"}})");
  apple.Initialize();
  EXPECT_FALSE(apple.IsLogged());
}

TEST_F(MetagameSyncClientTest, FacebookTellsThePlayersFriends) {
  SignIn(R"({"Facebook": {"id": "f-1", "name": "Ana", "friends": ["f-2"]}})");
  Device ana(*backend, "ana");
  const auto type = MetagameSyncProviderType::MetagameSyncProviderFacebook;
  const auto& facebook = dynamic_cast<MetagameSyncFacebookProvider&>(ana.sync->GetProviderByType(type));
  // Without a login the result is empty, not a failed task. After the login there are two entries,
  // and only the second is a friend.
  EXPECT_FALSE(Wait(facebook.LoadFriends())) << "nobody is logged in";
  ASSERT_TRUE(Wait(ana.sync->Login(type)).IsLogged);
  const auto people = Wait(facebook.LoadFriends());
  ASSERT_EQ(people->size(), 2u);
  EXPECT_FALSE(people->at(0).IsFriend);
  EXPECT_TRUE(people->at(1).IsFriend && people->at(1).Id == "f-2");
}

TEST_F(MetagameSyncClientTest, AnUnlinkedGoogleAccountCanBeExchanged) {
  const logging::Capture log;
  // The text under "next" is how the coming login ends. It is recognized as a cancellation, not as
  // an error.
  SignIn(R"({"SignInWithGoogle":{"id":"s-1","next":"User CANCELED it"}})");
  Device ana(*backend, "ana");
  EXPECT_TRUE(Wait(ana.sync->Login(Google)).IsCancelled);
  SignIn(R"({"SignInWithGoogle":{"id":"s-1"}})");
  EXPECT_TRUE(Wait(ana.sync->Login(Google)).IsLogged);
  // The last argument decides about unknown accounts: with false the attempt fails and the player
  // is logged out, with true, as further below, the account is linked.
  const SyncResult unknown = Wait(ana.sync->SyncAccount(Google, false, false));
  EXPECT_EQ(std::pair(unknown.Outcome, unknown.Code), std::pair(SyncOutcome::Failed, std::string("DOZ-400")));
  EXPECT_FALSE(ana.sync->IsLogged(Google));

  SignIn(R"({"SignInWithGoogle":{"id":"s-2"}})");
  EXPECT_NE(Wait(ana.sync->GetTokenByProvider(Google)), "") << "the player logs in first";
  EXPECT_EQ(Wait(ana.sync->SyncAccount(Google, false, true)).Outcome, SyncOutcome::Linked);
  // The id is that of the second account, so nothing of s-1 was kept after the failed attempt.
  EXPECT_EQ(ana.cache->GetSyncProviderId(Google), "s-2");
  // The file names no Game Center account, so the recovery ends at the login.
  EXPECT_EQ(
      Wait(ana.sync->ForceRecoverAccount(MetagameSyncProviderType::MetagameSyncProviderGameCenter)).Outcome,
      SyncOutcome::UnableToLogin);
}

}  // namespace
}  // namespace metagame
