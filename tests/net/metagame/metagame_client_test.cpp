/*
 * Drives a real client through a fake transport and checks what its callers and its handler get to
 * hear. Requests are recorded by the fake, and a test answers them or reports a transport error,
 * which the client turns into one success or failure call. Connection states are told to the fake
 * instead, and the client passes them on to the handler as connected, reconnected, disconnected,
 * kicked or failed. Both paths run at once within the test's own call, so results can be compared
 * on the next line.
 */
#include "net/metagame/metagame_client.h"

#include <gtest/gtest.h>

#include "net/metagame/fake_tarrow_client.h"

namespace net {

// Collects the connection events as words in one string, so that a single comparison checks their
// number as well as their order. The tests often take the string out with std::exchange, which
// makes the next phase start empty.
class RecordingHandler final : public IMetagameClientHandler {
 public:
  std::string heard;
  void OnConnected(IMetagameClient&) override { heard += "connected "; }
  void OnFailedToConnect(IMetagameClient&, const NetworkError*) override { heard += "failed "; }
  void OnReconnected(IMetagameClient&) override { heard += "reconnected "; }
  void OnDisconnected(IMetagameClient&, const NetworkError*) override { heard += "disconnected "; }
  void OnKicked(IMetagameClient&) override { heard += "kicked "; }
  void OnApplicationPause(IMetagameClient&, bool) override {}
  void SetSkipPauseDisconnect(bool) override {}
};

class MetagameClientTest : public ::testing::Test {
 protected:
  MetagameClientTest() { _client.SetHandler(_handler); }

  // Sends a request and returns its outcome: "payload" or "code|msg|data".
  std::string Ask(const std::function<void(const FakeTarrowClient::Sent&)>& answer) {
    // The answer arrives during the call to answer, so the callbacks may refer to this local and
    // it is filled before it is returned.
    std::string outcome;
    _client.Request(
        "a.b.c", json::Object({{"id", 7}}),
        [&](const JsonObject& payload) { outcome = json::Write(payload); },
        [&](const MetagameClientErrorResponse& error) {
          outcome = error.Code + "|" + error.Msg + "|" + json::Write(error.Data);
        });
    answer(_tarrow->sent.back());
    return outcome;
  }

  std::shared_ptr<FakeTarrowClient> _tarrow = std::make_shared<FakeTarrowClient>();
  std::shared_ptr<RecordingHandler> _handler = std::make_shared<RecordingHandler>();
  // The last argument is the number of repeated attempts to connect: 2 allows three attempts in
  // all.
  MetagameClient _client{"host", 1, _tarrow, std::make_shared<foundation::SimpleJsonProcessor>(), 2};
};

TEST_F(MetagameClientTest, SortsRepliesByTheirCode) {
  // The table shows that 200 and 201 count as success whatever stands before them. A missing
  // payload becomes an empty object, and one that is a list becomes null. For a failure the whole
  // reply is kept as data, while a missing code or a msg that isn't text is read as empty.
  const std::pair<const char*, const char*> cases[] = {
      {R"({"code":"DOZ-200","payload":{"a":1}})", R"({"a":1})"},
      {R"({"code":"DOZ-200"})", "{}"},
      {R"({"code":"x201","payload":[1]})", "null"},
      {R"({"code":"DOZ-409","msg":"taken"})", R"(DOZ-409|taken|{"code":"DOZ-409","msg":"taken"})"},
      {R"({"msg":1})", R"(||{"msg":1})"},
  };
  for (const auto& [reply, outcome] : cases)
    EXPECT_EQ(Ask([&](const auto& sent) { sent.answer(reply); }), outcome) << reply;
  EXPECT_EQ(_tarrow->sent.back().msg, R"({"id":7})");
  EXPECT_EQ(Ask([](const auto& sent) {
              sent.error({"TRW-504", "late", {{{"node", "n1"}}}});
            }),
            R"(TRW-504|late|{"payload":{"node":"n1"}})");
  EXPECT_EQ(Ask([](const auto& sent) { sent.error({"TRW-504", "late", {}}); }), "TRW-504|late|{}");
}

TEST_F(MetagameClientTest, ErrorsOfCallbacksNameTheRoute) {
  _client.Request(
      "a.b.c", {}, [](const JsonObject&) { throw core::InvalidOperation("broken screen"); }, nullptr);
  try {
    // The exception of the callback comes out of the call that delivers the answer, wrapped so
    // that its text begins with the route.
    _tarrow->sent.back().answer(R"({"code":"200"})");
    ADD_FAILURE();
  } catch (const FailedClientRequestException& error) {
    EXPECT_STREQ(error.what(), "Failed to process request from route: a.b.c: broken screen");
  }
}

TEST_F(MetagameClientTest, ConnectsWithinItsBudgetAndTellsReconnections) {
  _client.Connect();
  // The first two failures each start another attempt, and only the third one, with the budget
  // spent, is told to the handler.
  for (int i = 0; i < 3; ++i) _tarrow->Tell(TarrowNetWorkState::FailToConnect);
  EXPECT_EQ(_tarrow->connects, 3);
  EXPECT_EQ(std::exchange(_handler->heard, ""), "failed ");

  _client.Connect();
  // A new Connect has a full budget again, so this single failure is followed by another attempt
  // and stays unheard.
  _tarrow->Tell(TarrowNetWorkState::FailToConnect);
  _tarrow->Tell(TarrowNetWorkState::Connected);
  _tarrow->NetWorkStateChangedEvent.Raise(TarrowNetWorkState::Disconnected,
                                          nullptr);  // from an earlier connection
  _tarrow->Tell(TarrowNetWorkState::Disconnected);
  _client.Reconnect();
  _tarrow->Tell(TarrowNetWorkState::Connected);
  _tarrow->Tell(TarrowNetWorkState::Kicked);
  // The handler has already heard of the kick, so the disconnection that follows it adds nothing.
  _tarrow->Tell(TarrowNetWorkState::Disconnected);
  EXPECT_EQ(std::exchange(_handler->heard, ""), "connected disconnected reconnected kicked ");

  _client.Connect();
  _tarrow->Tell(TarrowNetWorkState::Connected);
  // A disconnection that the caller asked for isn't reported when the transport confirms it.
  _client.Disconnect();
  _tarrow->Tell(TarrowNetWorkState::Disconnected);
  EXPECT_EQ(_handler->heard, "connected ");
}

TEST_F(MetagameClientTest, NothingHappensOnceDisposed) {
  int calls = 0;
  const auto count = [&](const auto&) { ++calls; };
  _client.Request("a.b.c", {}, count, count);
  _client.Dispose();
  // The request left before the disposal, but its late answer must reach neither callback. Later
  // calls must not reach the transport.
  _tarrow->sent.back().answer(R"({"code":"200"})");
  _client.Request("a.b.c", {}, count, count);
  _client.Connect();
  EXPECT_EQ(calls, 0);
  EXPECT_EQ(_tarrow->sent.size(), 1u);
  EXPECT_EQ(_tarrow->connects, 0);
}

}  // namespace net
