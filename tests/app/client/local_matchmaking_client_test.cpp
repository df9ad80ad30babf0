#include "app/client/local_matchmaking_client.h"

#include <gtest/gtest.h>

#include "app/server/server_delegate.h"
#include "engine/core/engine_test.h"
#include "engine/core/until.h"
#include "match/netcode/messages/prepare_match_message.h"

namespace app {

using LocalMatchmakingClientTest = core::EngineTest;

TEST_F(LocalMatchmakingClientTest, JoinsAMatchOfThisProcess) {
  server::ServerDefines defines =
      server::ServerDefines::Load([](const std::string&) { return std::nullopt; });
  defines.listenPort = 0;
  const auto server = core::Make<ServerDelegate>(defines, ServerDelegate::Mode::Standalone);
  const auto localize = [](const std::string& name) { return name; };
  LocalMatchmakingClient::Settings settings{static_cast<uint16_t>(server->Port()), 0.1, "secret"};
  const std::string id = settings.Match.teama(0).publicid();
  LocalMatchmakingClient client(server->LocalRemote(),
                                std::make_shared<match::LocalGameplayMatchFactory>(
                                    metagame::MetagameConfigCollection::Offline(), localize),
                                id, settings);
  const auto until = [](const std::function<bool()>& holds) {
    return core::testing::Until(holds, [] { core::Frame::StepFixed(); });
  };
  const auto search =
      client.RequestMatch("Tour1", json::Object({{"paymentMethod", "SoftCurrency"}}), nullptr);
  EXPECT_FALSE(search.IsEnded());
  ASSERT_TRUE(until([&] { return search.IsEnded(); }));
  const metagame::FoundMatch found = search.Get();
  EXPECT_EQ(found.Data.GetOpponentProfile(id).Name, "opponent");

  std::optional<match::PrepareMatchMessage> prepared;
  found.Client->Connect(
      "secret", nullptr, [&](const match::PrepareMatchMessage& message) { prepared = message; }, nullptr,
      false);
  EXPECT_TRUE(until([&] { return prepared.has_value(); }));
  found.Client->Disconnect();
  server->End();
}

}  // namespace app
