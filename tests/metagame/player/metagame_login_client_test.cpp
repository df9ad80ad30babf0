#include "metagame/player/metagame_login_client.h"

#include "cluster/brokers.h"
#include "engine/core/environment.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "metagame/online_player.h"

namespace metagame {

class MetagameLoginClientTest : public OnlineTest {
 protected:
  ~MetagameLoginClientTest() override { core::Environment::Set("country", _before); }

  std::shared_ptr<MetagameLoginClient> Client(const OnlinePlayer& player) {
    return core::Make<MetagameLoginClient>(
        player.client,
        [this] {
          ++timesAsked;
          if (storage.empty()) throw core::InvalidOperation("no bundles");
          return core::Task<std::string>::Completed(storage);
        },
        [] { return MetagameLoginClient::InstallationFacts(); });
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

  EXPECT_EQ(Wait(client->AuthenticatePlayer(created.AccessToken, {13, 99})).AccessToken, "");
  EXPECT_EQ(timesAsked, 1);
  logging::Capture log;
  EXPECT_NE(CodeOf(client->AuthenticatePlayer("somebody's", {13, 99})), "");
}

TEST_F(MetagameLoginClientTest, NeedsTheBundlesButNotTheCountry) {
  StartBackend();
  core::Environment::Set("country", {"127.0.0.1", cluster::FreePort()});
  const OnlinePlayer player(*backend);
  logging::Capture log;
  const auto client = Client(player);
  storage = "";
  EXPECT_EQ(CodeOf(client->AuthenticatePlayer(player.accessToken, {})), "DOZ-437");
  storage = "http://host/";
  EXPECT_EQ(CodeOf(client->AuthenticatePlayer(player.accessToken, {})), "");
}

}  // namespace metagame
