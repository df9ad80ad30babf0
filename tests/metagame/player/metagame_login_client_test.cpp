/*
 * Logs players in through a real back end and checks the ids, tokens and refusals that come back.
 * Each OnlinePlayer creates an account and lends its connection to a MetagameLoginClient, which
 * may then create or authenticate a different account over it. The back end must be running before
 * the country address is set and before players connect. The fixture plays the part of the bundle
 * storage and counts how often it is asked.
 */
#include "metagame/player/metagame_login_client.h"

#include "backend/routes.h"
#include "cluster/brokers.h"
#include "engine/core/environment.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "foundation/metrics/startup_loading_time_analytics.h"
#include "metagame/online_player.h"

namespace metagame {

class MetagameLoginClientTest : public OnlineTest {
 protected:
  // Environment addresses outlast a test, so the country service's former address is put back for
  // the tests that follow.
  ~MetagameLoginClientTest() override { core::Environment::Set("country", _before); }

  // The callback reads `storage` at each call, so a test can make the bundles fail or return while
  // it keeps the same client.
  std::shared_ptr<MetagameLoginClient> Client(const OnlinePlayer& player) {
    return core::Make<MetagameLoginClient>(
        player.client,
        [this] {
          ++timesAsked;
          if (storage.empty()) throw core::InvalidOperation("no bundles");
          return core::Task<std::string>::Completed(storage);
        },
        [] { return MetagameLoginClient::InstallationFacts{.AdId = "my ad id"}; },
        std::make_shared<foundation::NullStartupLoadingTimeAnalytics>());
  }

  std::string storage = "http://host/bundles/7";
  int timesAsked = 0;

 private:
  const core::Environment::Address _before = core::Environment::At("country");
};

TEST_F(MetagameLoginClientTest, NewPlayersComeBackWithTheirToken) {
  StartBackend();
  core::Environment::Set("country", {"127.0.0.1", backend->CountryPort()});
  const OnlinePlayer other(*backend);
  const auto client = Client(other);
  const auto created = Wait(client->CreatePlayer({13, 99}));
  EXPECT_NE(created.PublicId, other.id);
  EXPECT_GT(created.Time, 0);
  EXPECT_TRUE(created.RemoteConfigs.IsObject());
  EXPECT_EQ(core::Preferences::GetText("playerCountryCode"), "ES");

  // The player's own token is still good, so the answer carries no new one to store.
  EXPECT_EQ(Wait(client->AuthenticatePlayer(created.AccessToken, {13, 99})).AccessToken, "");
  // Creating and authenticating together asked for the bundles just once.
  EXPECT_EQ(timesAsked, 1);
  logging::Capture log;
  EXPECT_NE(CodeOf(client->AuthenticatePlayer("somebody's", {13, 99})), "");
}

TEST_F(MetagameLoginClientTest, AfterAnAccountsDeletionAllDevicesBeginAnew) {
  std::string printed;
  // Must be set before StartBackend, which copies it into the back end's options.
  print = [&](const std::string& line) { printed += line; };
  StartBackend();
  core::Environment::Set("country", {"127.0.0.1", backend->CountryPort()});
  const OnlinePlayer phone(*backend), tablet(*backend);
  Wait(phone.queue->RequestAsync("metagame.accountsHandler.deleteAccountRequest"));
  // Starts with both original ids, so each insertion below proves that the id is new to the test
  // and that the two devices don't end up with the same account.
  std::set ids{phone.id, tablet.id};
  for (const OnlinePlayer* device : {&phone, &tablet}) {
    const auto client = Client(*device);
    // Both devices present the phone's token, as if they had shared the deleted account.
    const auto anew = Wait(client->AuthenticatePlayer(phone.accessToken, {13, 99}));
    EXPECT_TRUE(ids.insert(anew.PublicId).second);
    EXPECT_EQ(Wait(client->AuthenticatePlayer(anew.AccessToken, {13, 99})).PublicId, anew.PublicId);
  }
  // Shows that the login requests were printed at all. Without this, the missing secrets below
  // would prove nothing.
  EXPECT_NE(printed.find("authenticate"), printed.npos);
  for (const char* secret : {"my ad id", "ageLowerBound"}) EXPECT_EQ(printed.find(secret), printed.npos);
}

TEST_F(MetagameLoginClientTest, ARestoredDeviceGetsATokenOfItsOwn) {
  StartBackend();
  core::Environment::Set("country", {"127.0.0.1", backend->CountryPort()});
  backend::Services& services = backend->GetServices();
  const OnlinePlayer former(*backend), restored(*backend);
  const auto client = Client(restored);
  std::vector<std::string> tokens;
  // One more than the 20 shared tokens that stay valid, so that the oldest has to give way.
  for (int i = 0; i < 21; ++i) {
    const auto answer = Wait(client->AuthenticatePlayer(former.accessToken, {}, /*sharesToken=*/true));
    EXPECT_EQ(answer.PublicId, former.id);
    tokens.push_back(answer.AccessToken);
    EXPECT_EQ(services.sessionsOf(former.id).at(0)->accessToken, answer.AccessToken)
        << "match servers get it";
  }
  const auto opens = [&](const std::string& token) {
    return services.players.FindByToken(token) == former.account;
  };
  // The original token isn't one of those 20 and survives however many are handed out.
  EXPECT_TRUE(opens(former.accessToken));
  EXPECT_EQ(std::ranges::count_if(tokens, opens), 20) << "the latest";
  EXPECT_FALSE(opens(tokens.front()));
}

TEST_F(MetagameLoginClientTest, NeedsTheBundlesButNotTheCountry) {
  StartBackend();
  // Points at a port where no country service has been started, and the last login must succeed
  // all the same.
  core::Environment::Set("country", {"127.0.0.1", cluster::FreePort()});
  const OnlinePlayer player(*backend);
  logging::Capture log;
  const auto client = Client(player);
  storage = "";
  EXPECT_EQ(CodeOf(client->AuthenticatePlayer(player.accessToken, {})), "DOZ-437");
  // The same client is used again: a failure to get the bundles isn't remembered, so the next
  // attempt can succeed.
  storage = "http://host/";
  EXPECT_EQ(CodeOf(client->AuthenticatePlayer(player.accessToken, {})), "");
}

}  // namespace metagame
