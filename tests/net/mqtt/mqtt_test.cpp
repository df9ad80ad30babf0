/*
 * Tests the MQTT client against a broker that the test plays by hand over a real local socket.
 * Connect starts an attempt, Accept takes the connection, and then Next reads what the client sent
 * while Answer writes raw packets back. The client works in the background, so results are awaited
 * with Until and not expected at once. An attempt counts as connected only after the broker's
 * CONNACK, which is why most tests begin with that exchange.
 */
#include "net/mqtt/mqtt.h"

#include <arpa/inet.h>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/core/log.h"
#include "engine/core/until.h"
#include "net/stream/byte_stream.h"

// Replaces the system's name lookup: two.example has two addresses.
extern "C" int getaddrinfo(const char* node, const char* service, const addrinfo* hints, addrinfo** result) {
  // RTLD_NEXT finds the definition that comes after this one. A plain call by name would end up
  // here again.
  static const auto usual = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (std::string_view(node) != "two.example") return usual(node, service, hints, result);
  const int error = usual("127.0.0.2", service, hints, result);
  return error ? error : usual("127.0.0.1", service, hints, &(*result)->ai_next);
}

namespace net {

using core::testing::Until;
using namespace std::chrono_literals;

// The test plays the broker by hand.
class MqttTest : public ::testing::Test {
 protected:
  MqttTest() {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    auto* any = reinterpret_cast<sockaddr*>(&address);
    bind(_listener, any, size);
    listen(_listener, 8);
    // The port was left at 0, so the system has chosen a free one, and it has to be read back
    // before a client can connect.
    getsockname(_listener, any, &size);
    _port = ntohs(address.sin_port);
  }
  ~MqttTest() override { close(_listener); }

  // Begins to connect. `states` records what happens.
  std::shared_ptr<IMqtt> Connect(MqttTimes times = {}, const char* host = "localhost") {
    auto client = MqttClientFactory::CreateClient("rudara:ann", "ann", "secret", times);
    client->InitClient(host, _port, nullptr, [this](NetWorkState state) { states.push_back(state); });
    return client;
  }
  void Accept() {
    int socket = -1;
    EXPECT_TRUE(Until([&] { return (socket = accept4(_listener, nullptr, nullptr, SOCK_NONBLOCK)) >= 0; }));
    broker = std::make_unique<ByteStream>(socket);
  }

  // Reads until a whole packet has arrived. Take removes it from the received bytes, so packets
  // that came along with it remain for the next call.
  MqttPacket Next() {
    std::optional<MqttPacket> packet;
    EXPECT_TRUE(Until([&] {
      broker->Advance();
      return (packet = MqttPacket::Take(broker->received)).has_value();
    }));
    return packet.value_or(MqttPacket());
  }
  // Returns the next packet of this type, and skips others.
  MqttPacket Next(MessageType type) {
    // Repetitions and pings may come in between, so up to 50 packets of other types are skipped
    // before the check fails.
    MqttPacket packet = Next();
    for (int i = 0; i < 50 && packet.type != type; ++i) packet = Next();
    EXPECT_EQ(packet.type, type);
    return packet;
  }
  void Answer(const MqttPacket& packet) {
    std::string bytes;  // sent without reading: the client may hang up at once
    packet.AppendTo(bytes);
    EXPECT_EQ(send(broker->Socket(), bytes.data(), bytes.size(), 0), std::ssize(bytes));
  }

  const int _listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  uint16_t _port = 0;
  std::unique_ptr<ByteStream> broker;
  std::vector<NetWorkState> states;
};

TEST_F(MqttTest, MessagesAreSentAgainUntilTheyAreAcknowledged) {
  const auto client = Connect({.resend = 20ms});
  Accept();
  using namespace std::string_literals;
  // Each text follows its length in two bytes: the 10 characters of "rudara:ann" are announced by
  // \0\n. The suffix s is needed because a plain literal would end at the first zero.
  EXPECT_EQ(Next().body, "\0\6MQIsdp\3\xC2\0\x1E\0\nrudara:ann\0\3ann\0\6secret"s);
  EXPECT_THROW(client->Publish("t", "x", QoS::BestEfforts, false), MqttNotConnectedException);
  Answer(MqttPacket{MessageType::CONNACK}.Add(uint16_t{0}));
  ASSERT_TRUE(Until([&] { return client->IsConnected(); }));
  // Success isn't reported as a state of its own: CONNECTING is the only entry, and IsConnected
  // tells the rest.
  EXPECT_EQ(states, std::vector{NetWorkState::CONNECTING});

  const int32_t id = client->Subscribe("room", QoS::BestEfforts);
  EXPECT_FALSE(Next(MessageType::SUBSCRIBE).isDuplicate);
  const MqttPacket again = Next(MessageType::SUBSCRIBE);
  EXPECT_TRUE(again.isDuplicate);
  // TakeNumber removes the number from the body, so it works on a copy.
  EXPECT_EQ(MqttPacket(again).TakeNumber(), id);
  // The broker's own message with the same number isn't an acknowledgement.
  Answer(MqttPacket{MessageType::PUBREL}.Add(static_cast<uint16_t>(id)));
  EXPECT_EQ(Next(MessageType::PUBCOMP).TakeNumber(), id);
  // Both sides number their messages independently. The client completes the broker's message, yet
  // goes on repeating its own until the SUBACK.
  EXPECT_TRUE(Next(MessageType::SUBSCRIBE).isDuplicate);
  int32_t answered = 0;
  const auto answers = client->Answered.Add([&](int32_t message) { answered = message; });
  Answer(MqttPacket{MessageType::SUBACK}.Add(static_cast<uint16_t>(id)));
  EXPECT_TRUE(Until([&] { return answered == id; }));

  client->Subscribe({{"news", QoS::AtLeastOnce}, {"room", QoS::BestEfforts}});
  MqttPacket both = Next(MessageType::SUBSCRIBE);
  while (both.TakeNumber() == id) both = Next(MessageType::SUBSCRIBE);  // a few repetitions may still arrive
  // The loop has already taken the number off, so only the topics are left, each followed by the
  // byte of its quality of service.
  EXPECT_EQ(both.body, "\0\4news\1\0\4room\0"s);
  EXPECT_NE(Next(MessageType::SUBSCRIBE).TakeNumber(), id);

  const int32_t left = client->Unsubscribe("room");
  MqttPacket leaving = Next(MessageType::UNSUBSCRIBE);
  EXPECT_EQ(leaving.TakeNumber(), left);
  EXPECT_EQ(leaving.TakeText(), "room");
  Answer(MqttPacket{MessageType::UNSUBACK}.Add(static_cast<uint16_t>(left)));
  EXPECT_TRUE(Until([&] { return answered == left; }));

  // Messages that the receiver refuses aren't acknowledged.
  std::string arrived;
  client->PublishArrived = [&](const PublishArrivedArgs& args) {
    arrived += args.Payload;
    return args.Payload != "no";
  };
  // The refused message comes first, so if it were acknowledged, the first PUBACK would carry 7
  // instead of 8.
  for (const auto& [number, text] : {std::pair<uint16_t, const char*>{7, "no"}, {8, "yes"}}) {
    MqttPacket packet{MessageType::PUBLISH, QoS::AtLeastOnce};
    packet.Add("room").Add(number).body += text;
    Answer(packet);
  }
  EXPECT_EQ(Next(MessageType::PUBACK).TakeNumber(), 8);
  EXPECT_EQ(arrived, "noyes");

  bool isLost = false;
  const auto lost = client->Disconnected.Add([&] { isLost = true; });
  broker.reset();
  EXPECT_TRUE(Until([&] { return isLost; }));
  EXPECT_FALSE(client->IsConnected());
  // Losing an established connection raises Disconnected and adds no state.
  EXPECT_EQ(states.size(), 1);
}

TEST_F(MqttTest, ABrokerThatHangsIsLost) {
  // The broker accepts the connection and then stays silent. The client has to notice this from an
  // unanswered ping in the first round, and without pings in the second.
  for (const bool publishes : {false, true}) {  // publishing postpones all pings
    const auto client = Connect({.keepAlive = 50ms});
    bool isLost = false;
    const auto lost = client->Disconnected.Add([&] { isLost = true; });
    Accept();
    Answer(MqttPacket{MessageType::CONNACK}.Add(uint16_t{0}));
    EXPECT_TRUE(Until([&] {
      // The connection may end just before a call to Publish. Its exception is swallowed so that
      // the loop can go on to see isLost.
      try {
        if (publishes) client->Publish("t", "", QoS::AtLeastOnce, false);
      } catch (const MqttNotConnectedException&) {
      }
      return isLost;
    }));
    // Advance throws because the client has hung up, but what arrived before that is kept and can
    // still be read below.
    EXPECT_THROW(broker->Advance(), core::Error);
    MessageType last{};
    while (const auto packet = MqttPacket::Take(broker->received)) last = packet->type;
    EXPECT_TRUE(publishes || last == MessageType::PINGREQ);
  }
  // Each of the two rounds adds one CONNECTING and nothing for its loss.
  EXPECT_EQ(states, std::vector(2, NetWorkState::CONNECTING));
}

TEST_F(MqttTest, EachAttemptEndsWithOneReport) {
  // The system completes the connection by itself because the socket is listening, but no CONNACK
  // comes, so the time limit of 50 ms ends the attempt.
  const auto silent = Connect({.connection = 50ms});
  ASSERT_TRUE(Until([&] { return !states.empty(); }));
  EXPECT_EQ(states, std::vector{NetWorkState::TIMEOUT});
  // Takes the abandoned connection out of the line, or the next Accept would get it instead of the
  // new one. The listener doesn't block, so this returns even if there is none.
  close(accept(_listener, nullptr, nullptr));  // if the connection got that far

  const auto refused = Connect();
  Accept();
  // A code other than 0 is a refusal, and the attempt ends with ERROR although the connection
  // itself was made.
  Answer(MqttPacket{MessageType::CONNACK}.Add(uint16_t{4}));
  ASSERT_TRUE(Until([&] { return states.size() > 1; }));
  EXPECT_EQ(states[1], NetWorkState::ERROR);

  // With the listener closed nobody answers at the port, so the attempt fails before any packet is
  // exchanged.
  close(_listener);
  const auto unreachable = Connect();
  ASSERT_TRUE(Until([&] { return states.size() > 2; }));
  EXPECT_EQ(states[2], NetWorkState::ERROR);
}

TEST_F(MqttTest, TriesAllAddressesOfAName) {
  const auto refused = Connect({}, "two.example");
  Accept();

  // Now the first address is silent: it has no place for another connection.
  sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(_port)};
  inet_pton(AF_INET, "127.0.0.2", &address.sin_addr);
  const auto* const place = reinterpret_cast<const sockaddr*>(&address);
  const int silent = socket(AF_INET, SOCK_STREAM, 0);
  ASSERT_EQ(bind(silent, place, sizeof address) | listen(silent, 0), 0);
  std::array<int, 4> waiting;
  // These connections are never accepted and fill the short line of the listening socket. They
  // don't block, as the later ones can't complete.
  for (int& each : waiting) {
    each = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
    connect(each, place, sizeof address);
  }
  // The first address now gives neither an acceptance nor a refusal, so the client must move on
  // without waiting for either.
  const auto ignored = Connect({.connection = 400ms}, "two.example");
  Accept();
  for (const int each : waiting) close(each);
  close(silent);
}

TEST_F(MqttTest, NumbersSkipZeroAndNonsenseEndsTheConnection) {
  const auto client = Connect();
  Accept();
  Answer(MqttPacket{MessageType::CONNACK}.Add(uint16_t{0}));
  ASSERT_TRUE(Until([&] { return client->IsConnected(); }));
  int32_t id = 0;
  // The first 65535 calls use the numbers 1 to 65535. The last call would get 0, which MQTT
  // forbids as a message number, and gets 1 instead.
  for (int i = 0; i < 65536; ++i) id = client->Publish("t", "", QoS::BestEfforts, false);
  EXPECT_EQ(id, 1);
  // Two bytes of content follow the header, but they announce a topic of 0x7F7F, that is 32639,
  // bytes. The client must hang up instead of reading past the packet.
  EXPECT_EQ(send(broker->Socket(), "\x30\x02\x7F\x7F", 4, 0), 4);  // a topic longer than its packet
  EXPECT_TRUE(Until([&] { return !client->IsConnected(); }));
}

}  // namespace net
