#include "engine/http/http_client.h"
#include "metagame/online_platform.h"
#include "platform/api/identification.h"
#include "platform/api/player_headers.h"

namespace platform {
namespace {

using metagame::OnlinePlatform;

struct PlayersAccountTest : metagame::OnlineTest {
  PlayersAccountTest() { StartBackend(); }

  static bool IsAuthenticated(const OnlinePlatform& device) {
    return Until([&] { return device->Account->IsAuthenticated(); });
  }
  // Returns the services' answers to requests with this player's id and this token.
  std::vector<int> Ask(const std::string& id, const std::string& token) const {
    const std::string address = "http://127.0.0.1:" + std::to_string(backend->PlatformPort());
    const http::Headers headers{{PlayerIdHeader, id}, {PlayerTokenHeader, token}};
    const std::string body = json::Write(json::Object(
        {{"tenantId", "courtfall:production"}, {"id", id}, {"accountId", id}, {"securityToken", token}}));
    std::vector<int> answers;
    for (const char* path : {"/accounts", "/accounts:authenticate"})
      answers.push_back(Wait(http::Send({address + path, "POST", headers, body})).status);
    answers.push_back(Wait(http::Send({address + "/accounts/" + id, "GET", headers})).status);
    return answers;
  }
};

TEST_F(PlayersAccountTest, TheGamesLoginOpensItOnAllDevicesAndNothingElseDoes) {
  const std::vector refused{401, 401, 401}, accepted{200, 200, 200};
  const metagame::OnlinePlayer player(*backend), other(*backend);
  EXPECT_EQ(Ask(player.id, std::string(64, 'a')), refused);  // although there is no such account yet
  EXPECT_EQ(Ask(player.id, other.accessToken), refused);

  backend::Services& services = backend->GetServices();
  const auto offer = [&] {
    return services.Change([&] { return services.players.OfferToken(*services.players.Find(player.id)); });
  };
  const std::string secondToken = offer();
  OnlinePlatform phone(*backend, player), tablet(*backend, player.id, secondToken);
  for (OnlinePlatform* device : {&phone, &tablet}) {
    ASSERT_TRUE(IsAuthenticated(*device));
    device->Restart();
    ASSERT_TRUE(IsAuthenticated(*device));
    EXPECT_EQ((*device)->Identification->Player.AccountId, player.id);
  }
  EXPECT_NE(phone->Identification->DeviceId(), tablet->Identification->DeviceId());
  EXPECT_EQ(Ask(player.id, std::string(64, 'a')), refused);
  offer();
  EXPECT_EQ(Ask(player.id, secondToken), accepted) << "it was used, so another offer doesn't replace it";

  services.Change([&] {
    services.players.ForgetTokens(*services.players.Find(player.id));
    return true;
  });
  EXPECT_EQ(Ask(player.id, secondToken), refused);
}

}  // namespace
}  // namespace platform
