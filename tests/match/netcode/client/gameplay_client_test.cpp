/*
 * Checks how the client joins a match, joins again after a lost connection and passes server
 * messages on. Joining takes two steps: once the transport connects, the client sends a join
 * request, and it counts as joined when the prepare message arrives, which it acknowledges. The
 * fixture writes each callback as a word into one string, so the tests check the order of events
 * as well as their number. The fake transport plays the server and loses the connection on demand.
 */
#include "match/netcode/client/gameplay_client.h"

#include <gtest/gtest.h>

#include "engine/core/frame.h"
#include "match/netcode/client/fake_game_client.h"
#include "match/netcode/input_message.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/match_ended_message.h"
#include "match/netcode/messages/null_message.h"
#include "match/netcode/messages/prepare_match_message.h"

namespace match {
namespace {

class GameplayClientTest : public ::testing::Test {
 protected:
  void Connect() {
    client->Connect(
        "token", [this] { events += "connected "; },
        [this](const PrepareMatchMessage& match) { events += "joined" + std::to_string(match.Seed) + " "; },
        [this](const GameplayErrorMessage& error) {
          // The word "online" appears if the transport is still connected when the error is told,
          // so its absence in the tests shows that the client had disconnected first.
          events += std::to_string(error.Code) + error.Message + (transport->connected ? " online " : " ");
        },
        true);
  }
  void Join() {
    Connect();
    transport->Accept();
    transport->Receive({GameplayMsg::PrepareMatch, PrepareMatchMessage()});
    // Clears what joining itself left behind, so that tests see just what follows.
    events.clear();
    transport->sent.clear();
  }
  std::string Sent() const {
    std::string codes;
    for (const Packet& packet : transport->sent) codes += std::string(core::Name(packet.Code())) + " ";
    return codes;
  }

  std::string events;
  std::shared_ptr<testing::FakeGameClient> transport = std::make_shared<testing::FakeGameClient>();
  std::shared_ptr<GameplayClient> client =
      core::Make<GameplayClient>(ConnectionInfo{"host", 1, "region", "match"}, transport);
  // Declared last because the initializer subscribes to the client, which needs the transport;
  // members are initialized in the order of declaration.
  std::vector<core::Connection> listeners = [this] {
    std::vector<core::Connection> all;
    all.push_back(client->OnDisconnectedHandler.Add([this] { events += "lost "; }));
    all.push_back(client->OnReconnectedHandler.Add([this] { events += "back "; }));
    all.push_back(client->OnUnableToReconnectHandler.Add([this] { events += "unable "; }));
    all.push_back(client->OnConnectErrorHandler.Add([this] { events += "error "; }));
    return all;
  }();
};

TEST_F(GameplayClientTest, JoinsOnceConnected) {
  Connect();
  EXPECT_TRUE(client->IsConnecting());
  transport->Accept();
  ASSERT_EQ(Sent(), "JoinMatch ");
  ByteReader body(transport->sent[0].Body());
  const auto join = body.ReadMessage<JoinMatchMessage>();
  EXPECT_EQ(join.MatchId + join.AccessToken, "matchtoken");
  EXPECT_TRUE(join.ConsumableSuggestionEnabled);
  // A connection alone isn't enough: the client counts as connecting until the match is prepared.
  EXPECT_TRUE(client->IsConnecting());

  PrepareMatchMessage prepare;
  prepare.Seed = 5;
  transport->Receive({GameplayMsg::PrepareMatch, prepare});
  EXPECT_EQ(events, "connected joined5 ");
  EXPECT_EQ(Sent(), "JoinMatch PreparingMatch ");
  EXPECT_FALSE(client->IsConnecting());
}

TEST_F(GameplayClientTest, CountsFailedConnectionsUntilOneSucceeds) {
  Connect();
  transport->Fail(7, "");
  Connect();
  transport->Fail(8, "no route");
  // An empty message from the transport is replaced by a default text.
  EXPECT_EQ(events, "7Couldn't connect to other player 8no route ");
  EXPECT_EQ(client->JoinMatchConnectionRetries(), 2);
  Connect();
  transport->Accept();
  // The count returns to zero as soon as the transport connects, before the server has answered
  // the join.
  EXPECT_EQ(client->JoinMatchConnectionRetries(), 0);
}

TEST_F(GameplayClientTest, LeavesWhenTheJoinIsRefused) {
  Connect();
  transport->Accept();
  transport->Receive({GameplayMsg::JoinMatchError, GameplayErrorMessage(404, "Match not found")});
  EXPECT_EQ(events, "connected 404Match not found ");
  EXPECT_FALSE(client->IsConnecting());
  // The refusal also removed the handler for the prepare message, so a late one finds nobody.
  EXPECT_FALSE(transport->Receive({GameplayMsg::PrepareMatch, PrepareMatchMessage()}));
}

TEST_F(GameplayClientTest, JoinsAgainWhenTheConnectionIsLost) {
  Join();
  transport->Lose();
  client->SendInputs(InputMessage());  // has no effect without a connection
  EXPECT_EQ(Sent(), "");
  // The client has already called Connect again by itself after the loss. This second join ends in
  // "back" instead of calling the joined callback.
  transport->Accept();
  transport->Receive({GameplayMsg::PrepareMatch, PrepareMatchMessage()});
  EXPECT_EQ(events, "lost back ");
  EXPECT_EQ(Sent(), "JoinMatch PreparingMatch ");

  events.clear();
  // A forced disconnect is treated like a lost connection: listeners are told and the client tries
  // to join again. A refusal then gives "unable".
  client->ForceDisconnect();
  transport->Accept();
  transport->Receive({GameplayMsg::JoinMatchError, GameplayErrorMessage(403, "")});
  EXPECT_EQ(events, "lost unable ");

  events.clear();
  client->Reconnect();
  // An attempt that fails at the transport gives "error", unlike a refusal by the server.
  transport->Fail(1, "");
  EXPECT_EQ(events, "error ");
}

TEST_F(GameplayClientTest, JoinsNoMatchAgainWhoseResultItHas) {
  Join();
  client->OnMatchEnded([this](const auto&) { events += "ended "; });
  transport->Receive({GameplayMsg::EndMatch, MatchEndedMessage()});
  // Cleared so that a new call of Connect would show up as a callback in the last check.
  transport->onConnected = nullptr;
  transport->Lose();
  client->ForceDisconnect();
  EXPECT_EQ(events, "ended lost lost ");
  EXPECT_FALSE(transport->onConnected);
}

// Players join one by one, so the first may have to wait.
TEST_F(GameplayClientTest, GoesOnJoiningWhenTheConnectionIsLostMeanwhile) {
  Connect();
  transport->Accept();
  transport->Lose();
  transport->Accept();
  PrepareMatchMessage prepare;
  prepare.Seed = 5;
  transport->Receive({GameplayMsg::PrepareMatch, prepare});
  // The first join was never completed, so the second attempt still ends in "joined" and not in
  // "back". The connected callback isn't repeated.
  EXPECT_EQ(events, "connected lost joined5 ");
  EXPECT_FALSE(client->IsConnecting());

  events.clear();
  transport->Lose();
  transport->Accept();
  transport->Receive({GameplayMsg::PrepareMatch, PrepareMatchMessage()});
  EXPECT_EQ(events, "lost back ");
}

TEST_F(GameplayClientTest, AnswersOnlyTheLatestListenerAndOnce) {
  Join();
  client->OnMatchStarted([this](const auto&) { events += "first "; });
  // Replaces the first listener. The handler is gone after one message, so the second StartMatch
  // finds none.
  client->OnMatchStarted([this](const auto&) { events += "second "; });
  EXPECT_TRUE(transport->Receive({GameplayMsg::StartMatch, StartGameMessage()}));
  EXPECT_FALSE(transport->Receive({GameplayMsg::StartMatch, StartGameMessage()}));
  client->OnMatchCancelled([this] { events += transport->connected ? "online" : "offline"; });
  transport->Receive({GameplayMsg::CancelMatch, NullMessage()});
  // The client disconnects before it tells the listener about the cancellation.
  EXPECT_EQ(events, "second offline");
}

// A match may be cancelled while the court loads, before anybody listens who could lead the player home.
TEST_F(GameplayClientTest, TellsLaterListenersThatTheMatchWasCancelled) {
  Join();
  client->OnMatchCancelled([] {});
  transport->Receive({GameplayMsg::CancelMatch, NullMessage()});
  client->OnMatchCancelled([this] { events += "cancelled"; });
  EXPECT_EQ(events, "");
  // The late listener isn't called from within its own registration but in the next frame, so the
  // caller can finish first.
  core::Frame::Step();
  EXPECT_EQ(events, "cancelled");
}

TEST_F(GameplayClientTest, AHandlerMayLetGoOfTheClient) {
  Join();
  // The fixture's pointer is released while the client is still raising this event, so the client
  // must not be destroyed in the middle of it.
  const auto onLost = client->OnDisconnectedHandler.Add([this] { client = nullptr; });
  transport->Lose();
  EXPECT_EQ(client, nullptr);
  core::Graveyard::Empty();
}

}  // namespace
}  // namespace match
