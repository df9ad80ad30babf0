#include <enet/enet.h>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/null_message.h"
#include "net/game_client_factory.h"
#include "net/half_opener.h"
#include "net/udp_game_client.h"
#include "net/udp_relay.h"
#include "net/udp_server.h"
#include "net/udp_socket.h"

namespace net {
namespace {

using match::GameplayMsg;
using match::NetworkingError;
using std::chrono::steady_clock;
using namespace std::chrono_literals;

struct NoLatencyMonitor final : match::ILatencyMonitor {
  int16_t CurrentLatency() const override { return 0; }
  void StartMonitoring(std::function<int32_t()>, float, std::function<void(const Samples&)>) override {}
  void StopMonitoring() override {}
};

// Real sockets on this machine, on a free port.
class UdpTransport : public ::testing::Test {
 protected:
  // This machine may be busy, so nobody is dropped for being slow. Tests of that set shorter times.
  UdpTransport() {
    config.PingTimeout = config.DisconnectTimeout = config.ConfirmTimeout = config.JoinTimeout = 600'000;
    config.MaxConnectionAttempt = 255;
  }

  void Listen() {
    server.Configure(config);
    ASSERT_TRUE(server.Listen(0));
  }

  std::unique_ptr<UdpGameClient> Client() {
    return std::make_unique<UdpGameClient>(config, std::make_shared<NoLatencyMonitor>());
  }

  // Returns "connected" or the failure's code.
  std::string Connect(UdpGameClient& client, const std::string& host = "127.0.0.1") {
    std::string outcome;
    bool isKnown = false;  // whether the server knows the client, which may hear of the connection first
    const auto onConnected = server.OnConnectedHandler.Add([&](auto) { isKnown = true; });
    client.Connect(
        {host, server.Port()}, [&] { outcome = "connected"; },
        [&](const NetworkingError& error) { outcome = std::to_string(error.Code); });
    Until([&] { return outcome == "connected" ? isKnown : !outcome.empty(); }, {&client});
    return outcome;
  }

  // Updates the server and these clients until the condition holds. Fails the test if it never does. Later
  // calls then don't wait, or loops would take hours.
  void Until(const std::function<bool()>& holds, std::initializer_list<UdpGameClient*> clients = {}) {
    if (HasFatalFailure()) return;
    ASSERT_TRUE(core::testing::Until(holds, [&] {
      server.Update();
      for (auto* client : clients) client->Update();
    }));
  }

  match::NetworkingConfig config;
  std::vector<std::pair<std::function<void()>, float>> later;
  UdpServer server{[this](std::function<void()> action, float delay) { later.emplace_back(action, delay); }};
};

TEST_F(UdpTransport, ClientsOfTheFactoryAreUpdatedEachFrame) {
  Listen();
  auto client = GameClientFactory(config).CreateConnectionClient(match::ConnectionAPI::ReliableUdp);
  client->Connect(
      {"127.0.0.1", server.Port()}, [&] { client = nullptr; },  // the client destroys itself
      [](const NetworkingError& error) { ADD_FAILURE() << error.Message; });
  Until([&] {
    core::Frame::Step(0.001);
    return !client;
  });
  core::Frame::Step();
}

TEST_F(UdpTransport, CarriesMessagesBothWaysAndInOrder) {
  Listen();
  const auto answer = [](const match::NetworkMessage& message) {
    const auto join = message.ReadMessage<match::JoinMatchMessage>();
    for (int i = 1; i <= 3; ++i) {
      message.Conn->Send(GameplayMsg::JoinMatchError, match::GameplayErrorMessage(i, join.MatchId));
    }
    message.Conn->Disconnect();
    return match::HandlerResult(200, "");
  };
  server.RegisterHandler(GameplayMsg::JoinMatch, answer);

  const auto client = Client();
  std::string received, lost;
  client->On<match::GameplayErrorMessage>(GameplayMsg::JoinMatchError, [&](const auto& message) {
    received += message.Message + std::to_string(message.Code) + " ";
  });
  const auto onLost = client->OnDisconnectedHandler.Add(
      [&](const NetworkingError& error) { lost = std::to_string(error.Code) + error.Message; });
  ASSERT_EQ(Connect(*client), "connected");
  EXPECT_EQ(server.ConnectionPool().Connections().at(0)->ConnectionId(), 1);

  match::JoinMatchMessage join;
  join.MatchId = std::string(10'000, 'm');  // more than one datagram
  client->Send(GameplayMsg::JoinMatch, join);
  Until([&] { return !lost.empty(); }, {client.get()});
  EXPECT_EQ(received, join.MatchId + "1 " + join.MatchId + "2 " + join.MatchId + "3 ");
  EXPECT_EQ(lost, "4[ReliableUdp] Player disconnected");
  Until([&] { return server.ConnectionPool().ConnectionsCount() == 0; });
}

TEST_F(UdpTransport, MatchesRunOverIPv6Too) {
  const int probe = socket(AF_INET6, SOCK_DGRAM, 0);
  const sockaddr_in6 local{.sin6_family = AF_INET6, .sin6_addr = IN6ADDR_LOOPBACK_INIT};
  const bool hasIPv6 = bind(probe, reinterpret_cast<const sockaddr*>(&local), sizeof local) == 0;
  close(probe);
  if (!hasIPv6) GTEST_SKIP() << "this machine has none";
  config.MaxConnections = 2;
  Listen();
  const auto join = server.OnConnectedHandler.Add([](auto connection) { connection->SetInMatch(true); });
  std::string refused;
  const auto onRefused = server.OnConnectErrorHandler.Add(
      [&](int32_t, const NetworkingError& error) { refused = error.Message; });
  const auto wide = Client(), plain = Client(), late = Client();
  ASSERT_EQ(Connect(*wide, "::1"), "connected");
  ASSERT_EQ(Connect(*plain), "connected");
  int32_t answers = 0;
  for (const auto& client : {wide.get(), plain.get()})
    client->On<match::NullMessage>(GameplayMsg::Healthcheck, [&](const auto&) { ++answers; });
  for (const auto& connection : server.ConnectionPool().Connections())
    connection->Send(GameplayMsg::Healthcheck, match::NullMessage());
  Until([&] { return answers == 2; }, {wide.get(), plain.get()});

  EXPECT_EQ(Connect(*late, "::1"), std::to_string(int(DisconnectReason::ConnectionRejected)));
  Until([&] { return !refused.empty(); });
  EXPECT_TRUE(refused.ends_with(" ::1")) << refused;
}

TEST_F(UdpTransport, ServersAnswerFromTheAddressThatTheGameHasSentTo) {
  Listen();
  EXPECT_EQ(Connect(*Client(), "127.0.0.2"), "connected");
}

TEST_F(UdpTransport, StrangersFromManyAddressesDisplaceNoPlayer) {
  Listen();
  int32_t heard = 0;
  server.RegisterHandler(GameplayMsg::Healthcheck, [&](const auto&) {
    ++heard;
    return match::HandlerResult(200, "");
  });
  const auto player = Client();
  ASSERT_EQ(Connect(*player), "connected");
  testing::HalfOpener stranger(server.Port());
  for (int32_t round = 1; round <= 7; ++round) {
    for (int i = 0; i < 10'000; ++i)
      AddressesOf("fd00::" + std::to_string(round) + ":" + std::to_string(i), 1);
    for (int i = 0; i < 300; ++i) stranger.Ask();  // every 256 datagrams, the server sees to its players
    player->Send(GameplayMsg::Healthcheck, match::NullMessage());
    Until([&] { return heard == round; });
    ASSERT_EQ(heard, round);
  }
}

TEST_F(UdpTransport, LeavingIsToldToTheOtherSideOnly) {
  Listen();
  const auto client = Client();
  ASSERT_EQ(Connect(*client), "connected");
  int32_t left = 0, errors = 0;
  const auto onLeft =
      server.OnDisconnectedHandler.Add([&](auto connection) { left = connection->ConnectionId(); });
  const auto onLost = client->OnDisconnectedHandler.Add([&](const NetworkingError&) { ADD_FAILURE(); });
  const auto onError = client->OnErrorHandler.Add([&](const NetworkingError&) { ++errors; });
  client->Disconnect();
  client->Send(GameplayMsg::Healthcheck, match::NullMessage());
  EXPECT_EQ(errors, 1);
  Until([&] { return left == 1; }, {client.get()});

  ASSERT_EQ(Connect(*client), "connected");
  EXPECT_EQ(server.ConnectionPool().Connections().at(0)->ConnectionId(), 2) << "ids are never used again";
}

TEST_F(UdpTransport, AFullServerRefusesAtOnce) {
  Listen();
  const auto join = server.OnConnectedHandler.Add([](auto connection) { connection->SetInMatch(true); });
  UdpEndpoint others(config);
  for (int i = 0; i < config.MaxConnections; ++i)
    others.Connect("127.0.0.1", static_cast<uint16_t>(server.Port()));
  Until([&] { return server.ConnectionPool().ConnectionsCount() == 32; });

  std::string refusal;
  const auto onRefused = server.OnConnectErrorHandler.Add([&](int32_t id, const NetworkingError& error) {
    refusal = std::to_string(id) + " " + std::to_string(error.Code) + " " + error.Message;
  });
  const std::string rejected = std::to_string(int(DisconnectReason::ConnectionRejected));
  const auto client = Client();
  EXPECT_EQ(Connect(*client), rejected);
  config.MaxConnectionAttempt = 1;
  std::string outcome;
  for (int i = 0; i < 20 && outcome != rejected; ++i)
    outcome = Connect(*Client());  // repeated, as this machine may be busy
  EXPECT_EQ(outcome, rejected) << "one attempt must be enough";
  Until([&] { return !refusal.empty(); });  // the client may hear of it first
  EXPECT_EQ(refusal, "0 1 ReliableUdp Server rejected connection request from 127.0.0.1");

  others.Disconnect(1);
  Until([&] { return server.ConnectionPool().ConnectionsCount() == 31; });
  EXPECT_EQ(Connect(*client), "connected");
}

// A client at 127.0.0.2, which hears the server only when Serve is called, and doesn't leave by itself.
class Neighbour {
 public:
  explicit Neighbour(int32_t port) {
    ENetAddress server{0, static_cast<uint16_t>(port)};
    enet_address_set_host(&server, "127.0.0.1");
    enet_peer_timeout(enet_host_connect(_host.get(), &server, 1, 0), 0, 600'000, 600'000);
    enet_host_flush(_host.get());
  }

  void Serve() {
    ENetEvent event;
    while (enet_host_service(_host.get(), &event, 0) > 0) {
      _hasLeft |= event.type == ENET_EVENT_TYPE_DISCONNECT;
      if (event.type != ENET_EVENT_TYPE_RECEIVE) continue;
      _isAccepted |= event.packet->data[0] == 1;  // the server's first packet is its verdict
      enet_packet_destroy(event.packet);
    }
  }

  // Sends a packet many times at once.
  void Send(const match::Packet& packet, int times) {
    const std::span bytes = packet.Bytes();
    while (times-- > 0)
      enet_peer_send(_host->peers, 0,
                     enet_packet_create(bytes.data(), bytes.size(), ENET_PACKET_FLAG_RELIABLE));
    enet_host_flush(_host.get());
  }

  bool IsAccepted() const { return _isAccepted; }
  bool HasLeft() const { return _hasLeft; }

 private:
  const ENetAddress _own{inet_addr("127.0.0.2"), 0};
  const std::unique_ptr<ENetHost, void (*)(ENetHost*)> _host{enet_host_create(&_own, 1, 1, 0, 0),
                                                             enet_host_destroy};
  bool _isAccepted = false, _hasLeft = false;
};

TEST_F(UdpTransport, AClosingServerAcceptsNobody) {
  auto host = std::make_unique<UdpEndpoint>(config);
  ASSERT_TRUE(host->Listen(0));
  Neighbour member(host->Port()), latecomer(host->Port());
  ASSERT_TRUE(core::testing::Until([&] { return member.IsAccepted(); }, [&] { member.Serve(); }));
  std::atomic<bool> hasEnded = false;
  const std::jthread end([&] {
    host = nullptr;
    hasEnded = true;
  });
  ASSERT_TRUE(core::testing::Until([&] { return member.HasLeft(); }, [&] { member.Serve(); }));
  ASSERT_TRUE(core::testing::Until([&] { return hasEnded.load(); }, [&] { latecomer.Serve(); }));
  EXPECT_FALSE(latecomer.IsAccepted());
}

TEST_F(UdpTransport, ConnectionsThatNobodyConfirmsKeepNobodyOut) {
  Listen();
  std::deque<Neighbour> neighbours;
  for (const bool isForging : {false, true}) {
    testing::HalfOpener stranger(server.Port(), isForging);
    const auto flood = [&](int requests) {
      for (int i = 0; i < requests; ++i) {
        stranger.Ask();
        if (i % 100 == 0) Until([&] { return stranger.IsAnswered(); });  // or the server's socket drops some
      }
    };
    flood(3000);
    for (int i = 0; i < 2; ++i) neighbours.emplace_back(server.Port());
    flood(isForging ? 1000 : 3000);  // before the neighbours confirm their connections
    Until([&] {
      stranger.Ask();
      for (Neighbour& neighbour : neighbours) neighbour.Serve();
      return server.ConnectionPool().ConnectionsCount() == std::ssize(neighbours);
    });
  }
  EXPECT_EQ(Connect(*Client()), "connected");
}

TEST_F(UdpTransport, ClientsInNoMatchKeepNobodyOut) {
  Listen();
  int32_t came = 0, most = 0;
  const auto onCome = server.OnConnectedHandler.Add([&](auto) {
    ++came;
    most = std::max(most, server.ConnectionPool().ConnectionsCount());
  });
  const auto player = Client(), latecomer = Client();
  ASSERT_EQ(Connect(*player), "connected");
  server.ConnectionPool().Connections().at(0)->SetInMatch(true);

  match::NetworkingConfig many = config;
  many.MaxConnections = 600;
  UdpEndpoint others(many);
  for (int i = 0; i < many.MaxConnections; ++i)
    others.Connect("127.0.0.1", static_cast<uint16_t>(server.Port()));
  Until([&] { return came > 513; });
  EXPECT_EQ(Connect(*latecomer), "connected");
  EXPECT_LE(most, 513);
  EXPECT_EQ(server.ConnectionPool().Connections().at(0)->ConnectionId(), 1) << "players in a match stay";
}

TEST_F(UdpTransport, ClientsThatJoinNoMatchAreDisconnected) {
  config.JoinTimeout = 700;
  Listen();
  const auto count = [&] { return server.ConnectionPool().ConnectionsCount(); };
  bool hasStayed = false;
  for (int i = 0; i < 20 && !hasStayed; ++i) {  // repeated, as this machine may be too busy to join in time
    Until([&] { return count() == 0; });
    int32_t player = 0;
    const auto join = server.OnConnectedHandler.Add([&](auto connection) {
      if (player != 0) return;
      player = connection->ConnectionId();
      connection->SetInMatch(true);
    });
    const auto first = Client(), stranger = Client();
    ASSERT_EQ(Connect(*first), "connected");
    ASSERT_EQ(Connect(*stranger), "connected");
    Until([&] { return count() <= 1; });
    hasStayed = count() == 1 && server.ConnectionPool().Connections().at(0)->ConnectionId() == player;
  }
  EXPECT_TRUE(hasStayed) << "only the stranger must leave";
}

TEST_F(UdpTransport, RenewingConnectionsKeepsNobodyElseOut) {
  Listen();
  Neighbour neighbour(server.Port());
  const auto serve = [&] {
    neighbour.Serve();
    return server.ConnectionPool().ConnectionsCount();
  };
  Until([&] { return serve() == 1; });

  int32_t connected = 0;
  const auto count = server.OnConnectedHandler.Add([&](auto) { ++connected; });
  match::NetworkingConfig many = config;
  many.MaxConnections = 300;
  // Two endpoints: the second mustn't hear the server's goodbyes to the first one's oldest connections.
  UdpEndpoint others[] = {UdpEndpoint(many), UdpEndpoint(many)};
  for (int32_t i = 1; i <= 600; ++i) {
    others[i > 300].Connect("127.0.0.1", static_cast<uint16_t>(server.Port()));
    // The server's socket would drop some of 600 requests at once.
    if (i % 50 == 0) Until([&] { return serve() > 0 && connected == i; });
  }
  EXPECT_EQ(server.ConnectionPool().Connections().at(0)->ConnectionId(), 1);
  EXPECT_FALSE(neighbour.HasLeft());
}

TEST_F(UdpTransport, AClientThatFloodsTheServerIsCutOff) {
  Listen();
  int32_t received = 0;
  const auto count =
      server.OnUnknownMessageTypeErrorHandler.Add([&](auto, const NetworkingError&) { ++received; });
  Neighbour neighbour(server.Port());
  const auto serve = [&] { return neighbour.Serve(), true; };
  Until([&] { return serve() && neighbour.IsAccepted(); });
  neighbour.Send(match::Packet(GameplayMsg::Input, match::NullMessage()), 5000);
  Until([&] { return serve() && neighbour.HasLeft(); });
  EXPECT_LT(received, 3000);
}

// A changed client, which can send packets that no game sends.
class ChangedClient {
 public:
  explicit ChangedClient(int32_t port) {
    ENetAddress address{0, static_cast<uint16_t>(port)};
    enet_address_set_host(&address, "127.0.0.1");
    _peer = enet_host_connect(_host.get(), &address, 1, 0);
    EXPECT_TRUE(
        core::testing::Until([&] { return _peer->state == ENET_PEER_STATE_CONNECTED; }, [&] { Serve(); }));
  }

  // Sends a packet of two fragments that claims to have `fragments`, and to come after `missing` packets that
  // the server lacks. The first of the missing packets follows in the last fragment's datagram. Returns
  // whether the server confirms the early packet, and whether it confirms the missing one.
  std::pair<bool, bool> AreConfirmed(uint16_t missing, uint32_t fragments) {
    const auto send = [&](uint16_t after, size_t length) {
      _peer->channels[0].outgoingReliableSequenceNumber = after;
      const std::string bytes(length, 'x');
      enet_peer_send(_peer, 0, enet_packet_create(bytes.data(), length, ENET_PACKET_FLAG_RELIABLE));
    };
    send(missing, 2000);
    for (auto* node = enet_list_begin(&_peer->outgoingCommands);
         node != enet_list_end(&_peer->outgoingCommands); node = enet_list_next(node))
      reinterpret_cast<ENetOutgoingCommand*>(node)->command.sendFragment.fragmentCount = htonl(fragments);
    send(0, 1);
    enet_host_flush(_host.get());
    enet_peer_ping(_peer);  // is confirmed in any case, and later than the packets
    const auto unconfirmed = [&](uint8_t kind) {
      int count = 0;
      for (ENetList* list : {&_peer->outgoingCommands, &_peer->sentReliableCommands})
        for (auto* node = enet_list_begin(list); node != enet_list_end(list); node = enet_list_next(node)) {
          const ENetProtocol& command = reinterpret_cast<ENetOutgoingCommand*>(node)->command;
          count += (command.header.command & ENET_PROTOCOL_COMMAND_MASK) == kind;
        }
      return count;
    };
    EXPECT_TRUE(
        core::testing::Until([&] { return unconfirmed(ENET_PROTOCOL_COMMAND_PING) == 0; }, [&] { Serve(); }));
    // Once disconnected, a peer has no unconfirmed packets either.
    const bool isConnected = _peer->state == ENET_PEER_STATE_CONNECTED;
    return {isConnected && unconfirmed(ENET_PROTOCOL_COMMAND_SEND_FRAGMENT) == 0,
            isConnected && unconfirmed(ENET_PROTOCOL_COMMAND_SEND_RELIABLE) == 0};
  }

 private:
  void Serve() {
    ENetEvent event;
    while (enet_host_service(_host.get(), &event, 0) > 0)
      if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
  }

  const std::unique_ptr<ENetHost, void (*)(ENetHost*)> _host{enet_host_create(nullptr, 1, 1, 0, 0),
                                                             enet_host_destroy};
  ENetPeer* _peer;
};

// The UDP library sets aside memory for each fragment that is missing, and compares each new packet with all
// that came too early.
TEST_F(UdpTransport, PacketsThatNoGameSendsCostTheServerNothing) {
  Listen();
  const struct {
    uint16_t missing;
    uint32_t fragments;
    bool isTaken, isNextTaken;
  } cases[] = {{1, 2, true, true},
               {500, 2, true, true},
               {600, 2, false, true},  // the missing packet must still get through
               {1, 64, true, true},
               {1, 1 << 20, false, false}};
  for (const auto& c : cases)
    EXPECT_EQ(ChangedClient(server.Port()).AreConfirmed(c.missing, c.fragments),
              std::pair(c.isTaken, c.isNextTaken))
        << c.missing << " " << c.fragments;
}

TEST_F(UdpTransport, AllOfABurstArrivesAfterItsBeginningWasLost) {
  Listen();
  testing::UdpRelay relay(server.Port(), {}, 1);
  const auto client = Client();
  std::vector<int32_t> received, sent;
  server.RegisterHandler(GameplayMsg::JoinMatchError, [&](const match::NetworkMessage& message) {
    received.push_back(message.ReadMessage<match::GameplayErrorMessage>().Code);
    return match::HandlerResult(200, "");
  });
  bool isConnected = false;
  client->Connect(
      {"127.0.0.1", relay.Port()}, [&] { isConnected = true; }, [](const auto&) { ADD_FAILURE(); });
  Until([&] { return isConnected; }, {client.get()});
  relay.DropNext();
  for (int32_t i = 0; i < 900; ++i) {
    client->Send(GameplayMsg::JoinMatchError, match::GameplayErrorMessage(i, ""));
    sent.push_back(i);
  }
  Until([&] { return received.size() >= sent.size(); }, {client.get()});
  EXPECT_EQ(received, sent);
}

// Until a client confirms a packet, the server sends it again and again, which keeps it busy.
TEST_F(UdpTransport, PlayersMayLeaveHundredsOfMessagesUnconfirmedAndStrangersFew) {
  Listen();
  for (const bool isInMatch : {false, true}) {
    SCOPED_TRACE(isInMatch);
    testing::UdpRelay relay(server.Port(), {}, 1);
    const auto client = Client();
    int32_t heard = 0;
    client->On<match::NullMessage>(GameplayMsg::Healthcheck, [&](const auto&) { ++heard; });
    bool isConnected = false;
    client->Connect(
        {"127.0.0.1", relay.Port()}, [&] { isConnected = true; }, [](const auto&) { ADD_FAILURE(); });
    const auto count = [&] { return server.ConnectionPool().ConnectionsCount(); };
    Until([&] { return isConnected && count() == 1; }, {client.get()});
    const auto connection = server.ConnectionPool().Connections().at(0);
    connection->SetInMatch(isInMatch);
    const auto sendInTheDark = [&](int32_t messages) {
      relay.SetBlackout(true);
      while (messages-- > 0) connection->Send(GameplayMsg::Healthcheck, match::NullMessage());
    };

    const int32_t few = isInMatch ? 1500 : 40;
    sendInTheDark(few);
    std::this_thread::sleep_for(50ms);
    relay.SetBlackout(false);
    Until([&] { return heard == few; }, {client.get()});
    EXPECT_EQ(count(), 1);
    sendInTheDark(few + 600);
    Until([&] { return count() == 0; }, {client.get()});
  }
}

TEST_F(UdpTransport, OnlyTheSilentAreDropped) {
  config.PingTimeout = 50;
  config.DisconnectTimeout = 1500;
  UdpEndpoint host(config), idle(config);
  ASSERT_TRUE(host.Listen(0));
  std::vector<UdpEvent> events;
  const auto hear = [&] { std::ranges::move(host.TakeEvents(), std::back_inserter(events)); };
  idle.Connect("127.0.0.1", host.Port());
  ASSERT_TRUE(core::testing::Until([&] { return events.size() == 1; }, hear));

  const std::unique_ptr<ENetHost, void (*)(ENetHost*)> silent(enet_host_create(nullptr, 1, 1, 0, 0),
                                                              enet_host_destroy);
  ENetAddress address{0, host.Port()};
  enet_address_set_host(&address, "127.0.0.1");
  const auto start = steady_clock::now();
  enet_host_connect(silent.get(), &address, 1, 0);
  ENetEvent event;
  ASSERT_TRUE(core::testing::Until([&] { return events.size() == 2; },
                                   [&] {
                                     while (enet_host_service(silent.get(), &event, 0) > 0)
                                       if (event.type == ENET_EVENT_TYPE_RECEIVE)
                                         enet_packet_destroy(event.packet);
                                     hear();
                                   }));
  ASSERT_TRUE(core::testing::Until([&] { return events.size() == 3; }, hear));
  EXPECT_EQ(events[2].connection, events[1].connection);
  EXPECT_EQ(events[2].code, int(DisconnectReason::Timeout))
      << "the library gives up for another reason, and later";
  EXPECT_GE(steady_clock::now() - start, 1500ms);
}

// This happens with strokes: nothing is sent between them that would show the loss.
TEST_F(UdpTransport, AMessageLostAfterAPauseIsSoonSentAgain) {
  config.PingTimeout = 60'000;  // so that no ping gets lost instead
  Listen();
  testing::UdpRelay relay(server.Port(), {.Delay = 200ms}, 1);
  const auto client = Client();
  int connected = 0;
  bool hasCome = false;
  const auto onConnected = server.OnConnectedHandler.Add([&](auto) { ++connected; });
  server.RegisterHandler(GameplayMsg::Input, [&](const auto&) {
    hasCome = true;
    return match::HandlerResult(200, "");
  });
  client->Connect(
      {"127.0.0.1", relay.Port()}, [&] { ++connected; }, [](const auto&) { ADD_FAILURE(); });
  Until([&] { return connected == 2; }, {client.get()});
  std::this_thread::sleep_for(600ms);

  relay.DropNext();
  const auto start = steady_clock::now();
  client->Send(GameplayMsg::Input, match::NullMessage());
  Until([&] { return hasCome; }, {client.get()});
  EXPECT_LT(steady_clock::now() - start, 900ms) << "the library alone waits for three times the round trip";
}

TEST_F(UdpTransport, AGoodbyeThatComesTwiceDoesNotEndTheNextConnection) {
  Listen();
  testing::UdpRelay relay(server.Port(), {.Delay = 6ms, .Jitter = 5ms, .DuplicatePercent = 100}, 1);
  const auto client = Client();
  for (int round = 0; round < 20; ++round) {
    std::string outcome;
    client->Connect(
        {"127.0.0.1", relay.Port()}, [&] { outcome = "connected"; },
        [&](const NetworkingError& error) { outcome = error.Message; });
    Until([&] { return !outcome.empty(); }, {client.get()});
    ASSERT_EQ(outcome, "connected") << round;
    Until([&] { return server.ConnectionPool().ConnectionsCount() > 0; }, {client.get()});
    server.DisconnectAllConnections();
    Until([&] { return !client->IsConnected(); }, {client.get()});
  }
}

TEST_F(UdpTransport, AMissingServerFailsAfterAllAttempts) {
  Listen();
  const auto client = Client();
  EXPECT_EQ(Connect(*client), "connected");
  server.Stop();

  config.MaxConnectionAttempt = 1;
  const auto late = Client();
  std::vector<int32_t> failures;
  const auto note = [&](const NetworkingError& error) { failures.push_back(error.Code); };
  const auto unexpected = [] { ADD_FAILURE(); };
  const auto onLost = late->OnDisconnectedHandler.Add([&](const NetworkingError&) { ADD_FAILURE(); });
  late->Connect({"127.0.0.1", 9}, unexpected, note);
  late->Connect({"127.0.0.1", 9}, unexpected, note);  // ignored while connecting
  Until([&] { return !failures.empty(); }, {late.get()});
  late->Connect({"no host.invalid", 9}, unexpected, note);
  Until([&] { return failures.size() == 2; }, {late.get()});
  EXPECT_EQ(failures,
            (std::vector{int(DisconnectReason::ConnectionFailed), int(DisconnectReason::UnknownHost)}));
}

TEST_F(UdpTransport, ConnectingWithoutASocketFailsLikeAnyOther) {
  Listen();
  rlimit files;
  getrlimit(RLIMIT_NOFILE, &files);
  const rlimit none{0, files.rlim_max};
  setrlimit(RLIMIT_NOFILE, &none);
  const auto client = Client();
  const std::string outcome = Connect(*client);
  setrlimit(RLIMIT_NOFILE, &files);
  EXPECT_EQ(outcome, std::to_string(int(DisconnectReason::ConnectionFailed)));
  EXPECT_EQ(Connect(*client), "connected");
}

TEST_F(UdpTransport, AFailingHandlerCostsOnlyItsOwnMessage) {
  Listen();
  const auto greet = server.OnConnectedHandler.Add([](auto connection) {
    for (const auto code : {GameplayMsg::StartMatch, GameplayMsg::CancelMatch})
      connection->Send(code, match::NullMessage());
  });
  const logging::Capture log;
  const auto client = Client();
  bool cancelled = false;
  client->On<match::NullMessage>(GameplayMsg::StartMatch,
                                 [](const auto&) { throw std::logic_error("a fault of the match"); });
  client->On<match::NullMessage>(GameplayMsg::CancelMatch, [&](const auto&) { cancelled = true; });
  client->Connect(
      {"127.0.0.1", server.Port()}, [] {}, [](const NetworkingError&) {});
  Until([&] { return server.ConnectionPool().ConnectionsCount() == 1; });
  std::this_thread::sleep_for(20ms);  // so that everything arrives in one frame
  Until([&] { return cancelled; }, {client.get()});
  EXPECT_TRUE(log.Contains("a fault of the match"));
}

TEST_F(UdpTransport, BrokenPacketsAreOneErrorEach) {
  Listen();
  int32_t joined = 0, broken = 0, unknown = 0;
  server.RegisterHandler(GameplayMsg::JoinMatch, [&](const match::NetworkMessage& message) {
    message.ReadMessage<match::JoinMatchMessage>();
    return ++joined, match::HandlerResult(200, "");
  });
  server.RegisterHandler(GameplayMsg::Input, [](const match::NetworkMessage&) -> match::HandlerResult {
    throw std::logic_error("a fault of the match");
  });
  const auto onBroken = server.OnDataErrorHandler.Add([&](auto connection, const NetworkingError& error) {
    EXPECT_EQ(connection->ConnectionId(), 1);
    EXPECT_EQ(error.Code, 1000);
    ++broken;
  });
  const auto onUnknown = server.OnUnknownMessageTypeErrorHandler.Add([&](auto, const NetworkingError& error) {
    EXPECT_EQ(error.Message, "No handler registered for message type 6000 (Healthcheck)");
    ++unknown;
  });
  const auto client = Client();
  ASSERT_EQ(Connect(*client), "connected");

  match::JoinMatchMessage join;
  join.MatchId = "match";
  const match::Packet whole(GameplayMsg::JoinMatch, join);
  const logging::Capture log;
  client->Send(GameplayMsg::Input, match::NullMessage());
  for (size_t length = 2; length < whole.Bytes().size(); ++length) {
    client->Send(match::Packet(whole.Bytes().first(length)));
  }
  client->Send(GameplayMsg::Healthcheck, match::NullMessage());
  client->Send(whole);
  Until([&] { return joined == 1; });
  EXPECT_EQ(broken, static_cast<int32_t>(whole.Bytes().size()) - 2);
  EXPECT_EQ(unknown, 1);
  EXPECT_TRUE(log.Contains("a fault of the match"));
}

TEST_F(UdpTransport, RandomDatagramsDisturbNobody) {
  Listen();
  const auto client = Client();
  ASSERT_EQ(Connect(*client), "connected");
  int32_t received = 0;
  const auto count = [&](auto, const NetworkingError&) { ++received; };
  const auto onBroken = server.OnDataErrorHandler.Add(count);
  const auto onUnknown = server.OnUnknownMessageTypeErrorHandler.Add(count);

  const std::unique_ptr<ENetHost, void (*)(ENetHost*)> stranger(enet_host_create(nullptr, 1, 1, 0, 0),
                                                                enet_host_destroy);
  ENetAddress address{0, static_cast<uint16_t>(server.Port())};
  enet_address_set_host(&address, "127.0.0.1");
  uint32_t random = 1;
  for (size_t round = 0; round < 5000; ++round) {
    std::vector<uint8_t> bytes(round % 80);
    for (auto& byte : bytes) byte = static_cast<uint8_t>((random = random * 1664525 + 1013904223) >> 24);
    // Half of the datagrams begin like requests for a connection, or like packets of the connected client.
    static constexpr uint8_t kNewPeer[] = {0x0f, 0xff}, kFirstPeer[] = {0, 0};
    if (round % 2 == 0 && bytes.size() > 2) {
      std::ranges::copy(round % 4 == 0 ? kNewPeer : kFirstPeer, bytes.begin());
    }
    const ENetBuffer buffer{bytes.data(), bytes.size()};
    enet_socket_send(stranger->socket, &address, &buffer, 1);
  }
  client->Send(GameplayMsg::Healthcheck, match::NullMessage());
  Until([&] { return received == 1; }, {client.get()});
  EXPECT_EQ(server.ConnectionPool().ConnectionsCount(), 1);
}

// Otherwise each of them would cost the network's thread a whole round, in which it could read hundreds.
TEST_F(UdpTransport, OneRoundReadsOnAfterDatagramsThatAreEmptyOrTooLong) {
  using Host = std::unique_ptr<ENetHost, void (*)(ENetHost*)>;
  const ENetAddress any{ENET_HOST_ANY, 0};
  const Host host(enet_host_create(&any, 1, 1, 0, 0), enet_host_destroy),
      stranger(enet_host_create(nullptr, 1, 1, 0, 0), enet_host_destroy);
  const ENetAddress address{htonl(INADDR_LOOPBACK), host->address.port};
  std::vector<char> bytes(5000);
  for (const size_t length : {0, 5000, 0, 20}) {
    const ENetBuffer buffer{bytes.data(), length};
    enet_socket_send(stranger->socket, &address, &buffer, 1);
  }
  ENetEvent event;
  EXPECT_EQ(enet_host_service(host.get(), &event, 0), 0);
  EXPECT_GE(host->totalReceivedPackets, 4u);  // a client of another test may still write to this port
}

TEST_F(UdpTransport, AHandlerMayEndItsClient) {
  Listen();
  const auto greet = server.OnConnectedHandler.Add([](auto connection) {
    for (int i = 0; i < 2; ++i) connection->Send(GameplayMsg::CancelMatch, match::NullMessage());
  });
  auto client = Client();
  int32_t cancelled = 0;
  client->On<match::NullMessage>(GameplayMsg::CancelMatch, [&](const auto&) {
    ++cancelled;
    client = nullptr;
  });
  client->Connect(
      {"127.0.0.1", server.Port()}, [] {}, [](const NetworkingError&) {});
  Until([&] {
    if (client) client->Update();
    return cancelled == 1 && server.ConnectionPool().ConnectionsCount() == 0;
  });
  EXPECT_EQ(cancelled, 1);
}

}  // namespace
}  // namespace net
