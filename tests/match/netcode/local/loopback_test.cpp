/*
 * Runs client and server in one process and checks that their messages still behave as if sent
 * over a network. The loopback hands its deliveries to a scheduler, which here is a plain queue,
 * and a test decides when a pass runs them. So a message arrives one pass after it was sent, and
 * an answer takes another pass. Messages without a receiver, and a match that ends with deliveries
 * under way, are covered too.
 */
#include "match/netcode/local/loopback.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "match/netcode/local/local_game_client.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/null_message.h"

namespace match {
namespace {

class LoopbackTest : public ::testing::Test {
 protected:
  void RunPass() {
    // The queue is emptied before its actions run. Whatever they schedule goes into the new queue
    // and waits for the next pass, and the vector being looped over doesn't change.
    for (auto& action : std::exchange(later, {})) action();
  }
  void Connect(LocalGameClient& client) {
    client.Connect(
        {}, [] {}, [](const NetworkingError&) { ADD_FAILURE(); });
    RunPass();
  }

  // The queue is declared before the loopback that fills it, and the loopback before the client
  // that is built on it.
  std::vector<std::function<void()>> later;
  std::shared_ptr<Loopback> loopback = std::make_shared<Loopback>(
      [this](std::function<void()> action, float) { later.push_back(std::move(action)); });
  LocalGameClient client{loopback};
};

TEST_F(LoopbackTest, EveryMessageArrivesInTheNextPass) {
  bool connected = false;
  client.Connect(
      {}, [&] { connected = true; }, [](const NetworkingError&) {});
  EXPECT_FALSE(connected);
  RunPass();
  EXPECT_TRUE(connected);

  std::string joined, answered;
  loopback->ServerHandlers.Set(GameplayMsg::JoinMatch, [&](const NetworkMessage& message) {
    joined = message.ReadMessage<JoinMatchMessage>().MatchId + std::to_string(message.Conn->ConnectionId());
    // The answer is sent from inside a delivery, so it is queued during the pass and arrives in
    // the one after.
    message.Conn->Send(GameplayMsg::JoinMatchError, GameplayErrorMessage(404, "no " + joined));
    return HandlerResult(200, "");
  });
  client.On<GameplayErrorMessage>(GameplayMsg::JoinMatchError,
                                  [&](const auto& error) { answered = error.Message; });

  JoinMatchMessage join;
  join.MatchId = "match";
  client.Send(GameplayMsg::JoinMatch, join);
  // The message is written down when it is sent, so a later change to the object doesn't reach the
  // server.
  join.MatchId = "changed after it was sent";
  EXPECT_EQ(joined, "");
  RunPass();
  // The 1 is the connection's id, appended by the handler to the match id.
  EXPECT_EQ(joined, "match1");
  EXPECT_EQ(answered, "");
  RunPass();
  EXPECT_EQ(answered, "no match1");
}

TEST_F(LoopbackTest, WhatNobodyHandlesIsLoggedAndDropped) {
  Connect(client);
  LocalGameClient second(loopback);
  Connect(second);
  // Capturing starts after both clients have connected, so nothing logged while connecting counts
  // below.
  const logging::Capture log;
  client.Send(GameplayMsg::Equipped, NullMessage());
  loopback->ConnectionPool.FindConnection(2)->Send(GameplayMsg::StartMatch, NullMessage());
  loopback->ConnectionPool.FindConnection(1)->Send(GameplayMsg::StartMatch, NullMessage());
  // Nobody has opened connection 7, yet sending to it must do no harm.
  loopback->ConnectionPool.FindConnection(7)->Send(GameplayMsg::StartMatch, NullMessage());
  // The client leaves while the message to connection 1 is still queued.
  client.Disconnect();
  RunPass();
  // Four messages and a disconnect leave three lines: the kind without a handler on the server,
  // the kind without one on the client, and connection 1.
  ASSERT_EQ(log.Lines().size(), 3u);
  EXPECT_NE(log.Lines()[0].find("\"messageType\":1500"), std::string::npos) << log.Lines()[0];
  EXPECT_NE(log.Lines()[1].find("\"messageType\":4010"), std::string::npos) << log.Lines()[1];
  EXPECT_NE(log.Lines()[2].find("\"connectionId\":1"), std::string::npos) << log.Lines()[2];
}

TEST_F(LoopbackTest, DeliversNothingToAMatchThatIsGone) {
  // This loopback puts its deliveries into the fixture's queue, which outlives it.
  auto match = std::make_shared<Loopback>([this](auto action, float) { later.push_back(std::move(action)); });
  match->ServerHandlers.Set(GameplayMsg::Healthcheck, [](const NetworkMessage&) {
    ADD_FAILURE();
    return HandlerResult(200, "");
  });
  {
    LocalGameClient player(match);
    Connect(player);
    player.Send(GameplayMsg::Healthcheck, NullMessage());
  }
  // The player had to go first, since it was built on the same shared loopback. The message is
  // still queued now, and running it must neither call the handler nor touch the destroyed
  // loopback.
  match = nullptr;
  RunPass();
}

}  // namespace
}  // namespace match
