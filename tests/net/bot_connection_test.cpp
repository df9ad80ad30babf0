#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "match/netcode/messages/null_message.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "net/udp_server.h"

namespace net {
namespace {

using match::GameplayMsg;

TEST(BotConnection, TakesPartLikeAPlayer) {
  std::vector<std::pair<std::function<void()>, float>> later;
  UdpServer server([&](std::function<void()> action, float delay) { later.emplace_back(action, delay); });
  std::vector<int32_t> ready, left;
  server.RegisterHandler(GameplayMsg::ReadyForMatch, [&](const match::NetworkMessage& message) {
    EXPECT_TRUE(message.Reader.EndOfData());
    ready.push_back(message.Conn->ConnectionId());
    return match::HandlerResult(200, "");
  });
  const auto onLeft =
      server.OnDisconnectedHandler.Add([&](auto connection) { left.push_back(connection->ConnectionId()); });

  EXPECT_EQ(server.ConnectionPool().CreateBotConnection()->ConnectionId(), -1);
  EXPECT_EQ(server.ConnectionPool().CreateBotConnection()->ConnectionId(), -2);
  EXPECT_EQ(server.ConnectionPool().ConnectionsCount(), 0);

  match::PrepareMatchMessage prepare;
  prepare.StartDelay = 3;
  server.FindConnection(-2)->Send(GameplayMsg::PrepareMatch, prepare);
  server.FindConnection(-2)->Send(GameplayMsg::StartMatch, match::NullMessage());
  ASSERT_EQ(later.size(), 1u);
  EXPECT_EQ(later[0].second, 3);
  EXPECT_TRUE(ready.empty());
  later[0].first();
  EXPECT_EQ(ready, std::vector{-2});

  server.FindConnection(-1)->Send(GameplayMsg::EndMatch, match::NullMessage());
  later[1].first();
  EXPECT_EQ(left, std::vector{-1});
}

TEST(ConnectionPool, SendingToAnUnknownConnectionIsOnlyLogged) {
  UdpServer server(nullptr);
  server.ConnectionPool().SetupMatchTags([](int32_t) {
    match::MatchTags tags;
    tags.AddLoggingTag("matchId", "m1");
    return tags;
  });
  const logging::Capture log;
  EXPECT_TRUE(server.FindConnection(7)->Send(GameplayMsg::StartMatch, match::NullMessage()));
  EXPECT_TRUE(log.Contains("m1"));
}

}  // namespace
}  // namespace net
