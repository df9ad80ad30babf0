#include "net/tarrow/tarrow_client.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/until.h"
#include "net/tarrow/frame_stream.h"
#include "net/tarrow/protocol_messages.h"
#include "protos/simple_response.pb.h"

namespace net {

struct Greeting {
  std::string name;
  int32_t times = 0;
};

}  // namespace net

FIELDS(net::Greeting, {"name", &R::name}, {"times", &R::times})

namespace net {

// A client that is connected to a front end which the test plays.
class TarrowClientTest : public ::testing::Test {
 protected:
  TarrowClientTest() {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    bind(_listener, reinterpret_cast<sockaddr*>(&address), size);
    listen(_listener, 4);
    getsockname(_listener, reinterpret_cast<sockaddr*>(&address), &size);
    _port = ntohs(address.sin_port);
    _changes = client->NetWorkStateChangedEvent.Add([this](TarrowNetWorkState state, const NetworkError*) {
      heard += std::string(core::Name(state)) + " ";
    });
    Connect();
  }
  ~TarrowClientTest() override { close(_listener); }

  void Connect() {
    client->Connect("127.0.0.1", _port, "");
    server = std::make_unique<FrameStream>(accept(_listener, nullptr, nullptr));
    const Frame handshake = Next();
    EXPECT_EQ(handshake.kind, Frame::Kind::Handshake);
    EXPECT_EQ(handshake.id, Frame::kClientCanUnpack);
    Send({Frame::Kind::Handshake});
    Until([&] { return client->State() == TarrowClientState::Connected; });
  }

  void Send(const Frame& frame) {
    std::string bytes;
    frame.AppendTo(bytes);
    EXPECT_EQ(send(server->Socket(), bytes.data(), bytes.size(), 0), std::ssize(bytes));
  }

  Frame Next() {
    std::optional<Frame> frame;
    Until([&] {
      server->Advance();
      return (frame = server->Take()).has_value();
    });
    return frame.value_or(Frame());
  }

  void Ask(const std::string& route) {
    client->Request(
        route, "{}", -1, [this, route](const std::string& answer) { heard += route + "=" + answer + " "; },
        [this, route](const TarrowError& error) { heard += route + ":" + error.Code + " "; });
  }

  static void Until(const std::function<bool()>& holds) { ASSERT_TRUE(core::testing::Until(holds)); }
  // Waits until this much has been heard since the last call, and compares.
  void Expect(const std::string& expected) {
    Until([&] { return heard.size() >= expected.size(); });
    EXPECT_EQ(std::exchange(heard, ""), expected);
  }

  std::string heard;
  std::unique_ptr<TarrowClient> client = std::make_unique<TarrowClient>();
  std::unique_ptr<FrameStream> server;

 private:
  const int _listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  uint16_t _port = 0;
  core::Connection _changes;
};

TEST_F(TarrowClientTest, EveryRequestEndsOnce) {
  Expect("Connected ");
  for (const char* route : {"good", "refused", "broken", "never"}) Ask(route);
  EXPECT_EQ(Next().id, 1u);
  Send({Frame::Kind::Response, 1, "", "1"});
  Send({Frame::Kind::Response, 1, "", "again"});
  Send({Frame::Kind::Error, 2, "", R"({"code":"DOZ-409","msg":"taken"})"});
  Send({Frame::Kind::Error, 3, "", "no JSON"});
  Expect("good=1 refused:DOZ-409 broken:TRW-LIB-INT ");

  // Requests of the old connection fail at once, without waiting for the new one.
  client->Disconnect();
  Connect();
  Expect("never:TRW-LIB-DISCONNECTED Disconnected Connected ");

  client->Disconnect();
  Expect("Disconnected ");
  client->Connect("no host.invalid", 1, "");
  Expect("FailToConnect ");
  Connect();
  Expect("Connected ");
  Ask("late");
  client = nullptr;
  Expect("late:TRW-LIB-INT ");
}

TEST_F(TarrowClientTest, PackedAnswersAreReadAndBrokenOnesEndTheConnection) {
  Expect("Connected ");
  Ask("large");
  Ask("broken");
  Frame large{Frame::Kind::Response, 1, "", std::string(5000, '1')};
  large.Pack();
  Send(large);
  Expect("large=" + std::string(5000, '1') + " ");
  Send({Frame::Kind::Response, 2, "", "x is how packed ones begin"});
  Expect("broken:TRW-LIB-DISCONNECTED Disconnected ");
}

TEST_F(TarrowClientTest, NotificationsThatCantBeSentAreInTheLog) {
  Expect("Connected ");
  logging::Capture log;
  const auto notify = [&](int32_t timeout, const char* code) {
    client->Notify("crowd", std::string(32 << 20, 'x'), timeout);  // more than the network accepts at once
    Until([&] { return log.Contains(code); });
  };
  TarrowClient::SetLogLevel(TarrowLogLevel::Error);
  notify(0, "TRW-LIB-TIMEOUT");
  client->Disconnect();
  notify(10, "TRW-LIB-DISCONNECTED");
  TarrowClient::SetLogLevel(TarrowLogLevel::Disable);
}

TEST_F(TarrowClientTest, PushesReachEverySubscriberOfTheirRoute) {
  Expect("Connected ");
  for (const char* name : {"a", "b"})
    client->OnRoute("news", [this, name](const std::string& text) { heard += name + text + " "; });
  client->OnRoute("old", [this](const std::string&) { heard += "old "; });
  client->OffRoute("old");
  for (const char* route : {"old", "unknown", "news"}) Send({Frame::Kind::Push, 0, route, "1"});
  Send({Frame::Kind::Kick});
  Expect("a1 b1 Kicked Disconnected ");
}

TEST_F(TarrowClientTest, BodiesMayBeRecordsAndProtocolMessages) {
  logging::Capture log;
  Expect("Connected ");
  OnRoute<Greeting>(*client, "greeting", [this](const Greeting& greeting) { heard += greeting.name + " "; });
  Send({Frame::Kind::Push, 0, "greeting", "no greeting"});
  Send({Frame::Kind::Push, 0, "greeting", R"({"name":"hello"})"});
  Expect("hello ");
  EXPECT_TRUE(log.Contains("greeting"));

  Notify(*client, "greet", Greeting{"ann", 2});
  EXPECT_EQ(Next().body, R"({"name":"ann","times":2})");

  protos::SimpleResponse message;
  message.set_code("DOZ-200");
  const auto answered = [this](const protos::SimpleResponse& answer) { heard += answer.code() + " "; };
  const auto failed = [this](const TarrowError& error) { heard += error.Code + " "; };
  for (int i = 0; i < 2; ++i) Request<protos::SimpleResponse>(*client, "echo", message, answered, failed);
  const std::string body = Next().body;
  Send({Frame::Kind::Response, 1, "", body});
  Send({Frame::Kind::Response, 2, "", "[]"});
  Expect("DOZ-200 TRW-LIB-INT ");
}

}  // namespace net
