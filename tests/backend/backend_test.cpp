#include "backend/backend.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "backend/call_printer.h"
#include "backend/channel_server.h"
#include "backend/clubs/clubs.h"
#include "backend/friends.h"
#include "backend/inventory.h"
#include "backend/player_client.h"
#include "backend/refusal.h"
#include "backend/services.h"
#include "backend/turns.h"
#include "backend/wallet.h"
#include "cluster/brokers.h"
#include "cluster/tarrow_cluster_server.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "engine/core/until.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "net/tarrow/frame_stream.h"
#include "net/tarrow/tarrow_client.h"
#include "protos/match_ended.pb.h"
#include "protos/metagame.pb.h"
#include "protos/simple_response.pb.h"
#include "protos/string_choice.pb.h"

namespace backend {

using core::testing::Until;

class BackendTest : public ::testing::Test {
 protected:
  BackendTest() {
    std::filesystem::remove_all(_folder);
    std::filesystem::create_directories(_folder);
    std::filesystem::copy(core::Folders::Content() / "metagame", _folder / "documents");
    Write("documents/notes.json", R"({"content":{"easy":1}})");
    Start({});
  }

  void Start(Options options) {
    options.data = _folder;
    options.content = _folder / "documents";
    options.port = _port;
    options.print = [this](const std::string& line) { _printed += line + "\n"; };
    _backend = std::make_unique<Backend>(options);
    _port = _backend->Port();
  }

  void Write(const char* file, std::string_view text) { core::ReplaceFile(_folder / file, text); }

  void Connect(net::TarrowClient& client) {
    client.Connect("127.0.0.1", _port, "");
    ASSERT_TRUE(Until([&] { return client.State() == net::TarrowClientState::Connected; }));
  }

  // Returns the whole answer, or the error's code and message under "lost".
  json::Value Ask(net::TarrowClient& client, const std::string& route,
                  const json::Value& parameters = json::Object()) {
    std::optional<json::Value> answer;
    client.Request(
        route, json::Write(parameters), kLongestAnswer,
        [&](const std::string& text) { answer = json::Parse(text); },
        [&](const net::TarrowError& error) {
          answer = json::Object({{"lost", error.Code + " " + error.Msg}});
        });
    EXPECT_TRUE(Until([&] { return answer.has_value(); })) << route;
    return answer.value_or(json::Value());
  }

  const std::filesystem::path _folder = core::Folders::Data() / "backend_test";
  uint16_t _port = 0;
  std::string _printed;
  std::unique_ptr<Backend> _backend;
};

static int Connected(uint16_t port) {
  const int client = socket(AF_INET, SOCK_STREAM, 0);
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(port);
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  EXPECT_EQ(connect(client, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
  return client;
}

// Sends requests as fast as possible and reads no answers.
class DeafClient {
 public:
  explicit DeafClient(uint16_t port) : _socket(Connected(port)) {}
  ~DeafClient() { close(_socket); }

  void Send(const net::Frame& frame) {
    if (_rest.empty()) frame.AppendTo(_rest);
    const ssize_t sent = send(_socket, _rest.data(), _rest.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
    if (sent > 0) _rest.erase(0, sent);
    isCutOff |= sent < 0 && errno != EAGAIN;
  }
  bool isCutOff = false;

 private:
  const int _socket;
  std::string _rest;
};

TEST_F(BackendTest, AClientThatReadsNoAnswersDisturbsNobody) {
  Write("controls.json",
        R"({"answers":{"large":{"code":"DOZ-200","payload":")" + std::string(1 << 20, 'x') + R"("}}})");
  DeafClient deaf(_port), heartbeats(_port);
  net::TarrowClient client;
  Connect(client);
  for (int i = 0; i < 100; ++i) {
    for (int j = 0; j < 20; ++j) {
      deaf.Send({net::Frame::Kind::Request, 1, "large"});
      heartbeats.Send({net::Frame::Kind::Heartbeat});
    }
    EXPECT_EQ(Ask(client, "small")["code"], "DOZ-200");
  }
  int served = 0;
  for (size_t place = 0; (place = _printed.find("large", place)) != std::string::npos; ++place) ++served;
  EXPECT_GT(served, 0);
  EXPECT_LT(served, 50);
}

// Callers are limited by address, or behind a proxy by player. All of them together have a limit, too.
TEST(CallPrinterTest, ManyCallersTogetherDontFillTheDisk) {
  size_t printed = 0;
  CallPrinter printer([&](const std::string& line) { printed += line.size(); });
  for (uint32_t address = 1; address <= 1000; ++address)
    printer.Print({address, ""}, [] { return json::Value(std::string(60'000, 'x')); });
  EXPECT_GT(printed, 1'900'000u);
  EXPECT_LT(printed, 10'000'000u);  // the limit of a few seconds, in case the test takes that long
}

// Pushes are sent even to clients that don't read them.
TEST(ChannelServerTest, ThePlayerWithMostUnreadLosesAConnection) {
  using Session = ChannelServer::Session;
  std::vector<Session> sessions, closed;
  ChannelServer channel(
      "127.0.0.1", 0, nullptr, std::make_shared<FairQueue>(),
      [&](Session session, uint32_t, const net::Frame&) { sessions.push_back(session); },
      [&](Session session) { closed.push_back(session); });
  std::list<DeafClient> clients;
  for (const char* player : {"eve", "eve", "ann"}) {
    clients.emplace_back(channel.Port()).Send({net::Frame::Kind::Request, 1, "hello"});
    ASSERT_TRUE(Until([&] { return sessions.size() == clients.size(); }));
    channel.Trust(sessions.back(), player);
  }
  // With much more data, a busy machine would take so long that clients are dropped for their silence.
  channel.LimitMemory(16 << 20);
  const net::Frame large{net::Frame::Kind::Push, 0, "large", std::string(4 << 20, 'x')};
  const auto push = [&](Session to, int count) {
    for (int i = 0; i < count; ++i) channel.Send(to, large);
  };
  push(sessions[0], 2);
  push(sessions[2], 1);
  push(sessions[1], 6);  // more than the limit, as the system's own buffers take some
  EXPECT_TRUE(Until([&] { return !closed.empty(); }));
  EXPECT_EQ(closed, std::vector{sessions[1]});
}

// Games of earlier builds can't unpack frames.
TEST(ChannelServerTest, LargeFramesArePackedForClientsThatUnpackAndKeepTheirOrder) {
  std::vector<ChannelServer::Session> sessions;
  ChannelServer channel(
      "127.0.0.1", 0, nullptr, std::make_shared<FairQueue>(),
      [&](auto session, uint32_t, const net::Frame&) { sessions.push_back(session); }, [](auto) {});
  const std::string large = "[" + std::string(100'000, '1') + "]";
  for (const uint32_t handshake : {0u, net::Frame::kClientCanUnpack}) {
    const int socket = Connected(channel.Port());
    net::FrameStream client(socket);
    const auto next = [&] {
      std::optional<net::Frame> frame;
      EXPECT_TRUE(Until([&] {
        client.Advance();
        return (frame = client.Take()).has_value();
      }));
      return frame.value_or(net::Frame());
    };
    client.Send({net::Frame::Kind::Handshake, handshake, "", "{}"});
    EXPECT_EQ(next().kind, net::Frame::Kind::Handshake);
    ASSERT_TRUE(Until([&] { return !sessions.empty(); }));
    for (const std::string& body : {large, std::string("{}"), large})
      channel.Send(sessions.back(), {net::Frame::Kind::Push, 0, "news", body});
    for (const std::string& body : {large, std::string("{}"), large}) {
      net::Frame frame = next();
      EXPECT_EQ(frame.body.size() < body.size(), handshake == net::Frame::kClientCanUnpack && body == large);
      frame.Unpack();
      EXPECT_EQ(frame.body, body);
    }
    sessions.clear();
  }
}

TEST_F(BackendTest, AClientThatSendsTooMuchAtOnceIsCutOff) {
  DeafClient client(_port);
  const net::Frame frame{net::Frame::Kind::Request, 1, "large", std::string(1 << 20, 'x')};
  EXPECT_TRUE(Until([&] {
    client.Send(frame);
    return client.isCutOff;
  }));
  EXPECT_EQ(_printed, "");
}

TEST_F(BackendTest, TokenDecidesWhoAsks) {
  net::TarrowClient client, stranger;
  Connect(client);
  Connect(stranger);
  const json::Value created = Ask(client, "metagame.playerHandler.create")["payload"];
  const std::string token = created["playerAccessToken"].Text(), id = created["playerPublicID"].Text();
  EXPECT_EQ(Ask(client, "metagame.playerHandler.getPlayer")["payload"]["player"]["publicId"], id);

  const json::Value pretending = json::Object({{"publicId", id}, {"playerId", id}});
  EXPECT_EQ(Ask(stranger, "metagame.playerHandler.getPlayer", pretending)["code"], "DOZ-401");
  EXPECT_EQ(Ask(stranger, "metagame.playerHandler.authenticate", json::Object({{"accessToken", id}}))["code"],
            "DOZ-401");

  // The token is still valid after a restart, although neither the disk nor the log has it.
  _backend.reset();
  Start({});
  EXPECT_TRUE(Until([&] { return stranger.State() == net::TarrowClientState::Inited; }));
  Connect(stranger);
  EXPECT_EQ(
      Ask(stranger, "metagame.playerHandler.authenticate", json::Object({{"accessToken", token}}))["code"],
      "DOZ-200");
  EXPECT_EQ(Ask(stranger, "metagame.playerHandler.getPlayer")["payload"]["player"]["publicId"], id);
  EXPECT_EQ(_printed.find(token), std::string::npos);
  for (const auto& file : std::filesystem::recursive_directory_iterator(_folder)) {
    if (!file.is_regular_file()) continue;
    EXPECT_EQ(core::ReadFile(file.path())->find(token), std::string::npos) << file.path();
  }
}

TEST_F(BackendTest, ADeviceThatHasUsedItsTokenStaysInWhenAnotherIsOffered) {
  net::TarrowClient phone;
  Connect(phone);
  const std::string id = Ask(phone, "metagame.playerHandler.create")["payload"]["playerPublicID"].Text();
  Services& services = _backend->GetServices();
  const auto offer = [&] {
    return services.Change([&] { return services.players.OfferToken(*services.players.Find(id)); });
  };
  const std::string unused = offer(), used = offer();
  const auto codeFor = [&](const std::string& token) {
    return Ask(phone, "metagame.playerHandler.getPlayer", json::Object({{"accessToken", token}}))["code"];
  };
  EXPECT_EQ(codeFor(unused), "DOZ-401");
  EXPECT_EQ(codeFor(used), "DOZ-200");
  offer();
  EXPECT_EQ(codeFor(used), "DOZ-200");
}

// Support gives a player's new phone access to their former account, while the game is running on the phone.
TEST_F(BackendTest, AnOpenGameStaysWithItsAccountUntilItLogsInAgain) {
  net::TarrowClient former, phone;
  Connect(former);
  Connect(phone);
  const std::string old = Ask(former, "metagame.playerHandler.create")["payload"]["playerPublicID"].Text();
  const json::Value created = Ask(phone, "metagame.playerHandler.create")["payload"];
  const std::string empty = created["playerPublicID"].Text();
  Services& services = _backend->GetServices();
  services.Change([&] {
    const json::Value hash = services.players.Find(empty)->data["tokenHash"];
    json::Value hashes = json::Array();
    hashes.Add(hash);
    services.players.Find(old)->data.Set("otherTokenHashes", hashes);
    return true;
  });
  const json::Value login = json::Object({{"accessToken", created["playerAccessToken"]}});
  const auto whose = [&] {
    return Ask(phone, "metagame.playerHandler.getPlayer", login)["payload"]["player"]["publicId"].Text();
  };
  EXPECT_EQ(whose(), empty);
  // Support then deletes the empty account.
  Database(_folder / "game.db", false)
      .Run("UPDATE players SET document = json_set(document, '$.deletedAt', 1) WHERE id = ?", {empty});
  services.clock.Move(1);
  _backend->Update();
  EXPECT_EQ(Ask(phone, "connector.healthCheckHandler.healthCheck")["code"], "DOZ-200");
  for (int i = 0; i < 2; ++i)
    EXPECT_EQ(Ask(phone, "metagame.playerHandler.getPlayer", login)["code"], "DOZ-401");
  EXPECT_EQ(Ask(phone, "metagame.playerHandler.authenticate", login)["code"], "DOZ-200");
  EXPECT_EQ(whose(), old);
}

TEST_F(BackendTest, ABanIsToldAtTheNextRequest) {
  net::TarrowClient client;
  Connect(client);
  const std::string id = Ask(client, "metagame.playerHandler.create")["payload"]["playerPublicID"].Text();
  Services& services = _backend->GetServices();
  const auto ban = [&](int64_t seconds) {
    services.Change([&] {
      services.players.Find(id)->data.Set("ban",
                                          json::Object({{"until", services.clock.TimestampIn(seconds)}}));
      return true;
    });
    return Ask(client, "metagame.playerHandler.getPlayer")["code"];
  };
  EXPECT_EQ(ban(60), "DOZ-403");
  EXPECT_EQ(ban(-60), "DOZ-200");
  EXPECT_EQ(Ask(client, "metagame.accountsHandler.deleteAccountRequest")["code"], "DOZ-200");
  EXPECT_EQ(Ask(client, "metagame.playerHandler.getPlayer")["code"], "DOZ-401");
}

TEST_F(BackendTest, PlayersMarkedAsDeletedLeaveTheirClubAndBeginAnew) {
  net::TarrowClient phone, member;
  Connect(phone);
  Connect(member);
  const json::Value created = Ask(phone, "metagame.playerHandler.create")["payload"];
  const std::string leader = created["playerPublicID"].Text(),
                    next = Ask(member, "metagame.playerHandler.create")["payload"]["playerPublicID"].Text();
  Services& services = _backend->GetServices();
  services.Change([&] {
    metagame::Club club;
    club.Id = "club";
    for (const std::string& id : {leader, next}) Clubs(services).Join(club, *services.players.Find(id));
    services.players.Find(leader)->data.Set("name", "Leonora");
    return true;
  });
  const auto hasName = [](const json::Value& kept) {
    return json::Write(kept).find("Leonora") != std::string::npos;
  };
  for (const char request : {'a', 'b'})  // answers to requests with an id are kept for repetitions
    Ask(phone, "metagame.playerHandler.getPublicProfile",
        json::Object({{"playerPublicId", leader}, {"requestId", std::string(36, request)}}));
  EXPECT_TRUE(hasName(services.players.Find(leader)->data["formerAnswers"]));
  Database(_folder / "game.db", false)
      .Run("UPDATE players SET document = json_set(document, '$.deletedAt', 1) WHERE id = ?", {leader});
  services.clock.Move(1);
  _backend->Update();
  const auto club = services.Change([&] { return Clubs(services).Find("club"); });
  EXPECT_EQ(club->Members.size(), 1u);
  EXPECT_EQ(club->GetOwner()->Id, next);
  EXPECT_FALSE(hasName(services.players.Find(leader)->data));

  EXPECT_EQ(Ask(phone, "metagame.playerHandler.getPlayer")["code"], "DOZ-401");
  const json::Value again = Ask(phone, "metagame.playerHandler.authenticate",
                                json::Object({{"accessToken", created["playerAccessToken"]}}))["payload"];
  EXPECT_TRUE(again["playerPublicID"].IsText());
  EXPECT_NE(again["playerPublicID"], leader);
}

// A backup was put back, or an operator has deleted the club.
TEST_F(BackendTest, PlayersWhoseClubIsGoneMayJoinAnother) {
  net::TarrowClient client;
  Connect(client);
  const std::string id = Ask(client, "metagame.playerHandler.create")["payload"]["playerPublicID"].Text();
  Services& services = _backend->GetServices();
  const auto club = [&] {
    return services.Change([&] { return services.players.Find(id)->data["clubId"]; });
  };
  services.Change([&] {
    services.players.Find(id)->data.Set("clubId", "gone");
    return true;
  });
  EXPECT_EQ(Ask(client, "metagame.clubHandler.getPlayerClub")["code"], "DOZ-200");
  EXPECT_TRUE(club().IsNull());
}

// Former releases saved summaries without the time until which challenges are muted.
TEST_F(BackendTest, LoadingTheFriendsCompletesTheirSummaries) {
  net::TarrowClient client;
  Connect(client);
  const std::string id = Ask(client, "metagame.playerHandler.create")["payload"]["playerPublicID"].Text();
  Services& services = _backend->GetServices();
  services.Change([&] {
    for (const bool hasMuted : {false, true}) {
      Player& other = services.players.Create().player;
      if (hasMuted) MuteFriendMatches(other, 1);  // long ago
      FriendsOf(*services.players.Find(id)).Add(other.id);
    }
    return true;
  });
  services.database.Run("UPDATE players SET summary = json_remove(summary, '$.friendMatchesMutedUntil')");
  services.players.ForgetAll();
  EXPECT_EQ(Ask(client, "metagame.friendsHandler.loadFriendListWithProvider")["payload"]["friends"].Size(),
            2u);
  int64_t complete = 0;
  services.database.Run("SELECT count(summary->'$.friendMatchesMutedUntil') FROM players WHERE id <> ?", {id},
                        [&](const Database::Row& row) { complete = row.Int(0); });
  EXPECT_EQ(complete, 2);
}

TEST_F(BackendTest, OneAddressHasItsLimitsAndPlayersStay) {
  Write("controls.json", R"({"connectionsWithoutLogin": 3, "newAccountsAnHour": 1})");
  _backend->Update();
  net::TarrowClient player;
  Connect(player);
  EXPECT_EQ(Ask(player, "metagame.playerHandler.create")["code"], "DOZ-200");
  std::array<net::TarrowClient, 5> strangers;
  for (net::TarrowClient& stranger : strangers) stranger.Connect("127.0.0.1", _port, "");
  const auto count = [&](net::TarrowClientState state) {
    return std::ranges::count_if(strangers, [&](const auto& one) { return one.State() == state; });
  };
  EXPECT_TRUE(Until([&] {
    return count(net::TarrowClientState::Connected) == 3 && count(net::TarrowClientState::Inited) == 2;
  }));
  EXPECT_EQ(Ask(player, "metagame.playerHandler.getPlayer")["code"], "DOZ-200");
  const logging::Capture log;
  EXPECT_EQ(Ask(player, "metagame.playerHandler.create")["code"], "DOZ-429");
  EXPECT_TRUE(log.Contains("newAccountsAnHour")) << "operators must know what to change";
}

TEST_F(BackendTest, ThousandsBeginAtOneAddressUntilTheDiskIsFull) {
  const auto most = [&](const char* address) {
    return _backend->GetServices().controls.MaxNewAccounts(inet_addr(address));
  };
  EXPECT_EQ(most("1.1.1.1"), 5000);
  EXPECT_EQ(most("127.0.0.1"), INT64_MAX);
  Write("controls.json", R"({"leastFreeDisk": 1e18})");
  EXPECT_EQ(most("1.1.1.1"), 200);
  EXPECT_EQ(most("127.0.0.1"), 200);
}

TEST_F(BackendTest, PlayersKeepTheLatestConnections) {
  std::array<net::TarrowClient, 9> clients;
  Connect(clients[0]);
  const json::Value token = Ask(clients[0], "metagame.playerHandler.create")["payload"]["playerAccessToken"];
  for (size_t i = 1; i < clients.size(); ++i) {
    EXPECT_EQ(clients[0].State(), net::TarrowClientState::Connected);
    Connect(clients[i]);
    const json::Value login = json::Object({{"accessToken", token}});
    EXPECT_EQ(Ask(clients[i], "metagame.playerHandler.authenticate", login)["code"], "DOZ-200");
  }
  EXPECT_TRUE(Until([&] { return clients[0].State() != net::TarrowClientState::Connected; }));
  for (size_t i = 1; i < clients.size(); ++i)
    EXPECT_EQ(Ask(clients[i], "metagame.playerHandler.getPlayer")["code"], "DOZ-200");
}

TEST_F(BackendTest, StandInLoginsAreOnlyForThisMachineUnlessOperatorsAllowThem) {
  const auto link = [&](const std::string& id) {
    net::TarrowClient client;
    Connect(client);
    Ask(client, "metagame.playerHandler.create");
    const json::Value login = json::Object({{"providerUserId", id}, {"providerUserToken", "test:" + id}});
    return Ask(client, "metagame.accountsHandler.linkFacebookAccount", login)["code"];
  };
  EXPECT_EQ(link("7"), "DOZ-403") << "a proxy on this machine may let strangers in";
  Write("controls.json", R"({"standInLogins": true})");
  EXPECT_EQ(link("8"), "DOZ-200");
  std::filesystem::remove(_folder / "controls.json");
  _backend.reset();
  Start({.isForThisMachine = true});
  EXPECT_EQ(link("9"), "DOZ-200");
}

TEST_F(BackendTest, DocumentsComeOnlyWhenTheyAreNew) {
  net::TarrowClient client;
  Connect(client);
  const auto get = [&](const json::Value& files) {
    return Ask(client, "metagame.metagameHandler.get", json::Object({{"files", files}}))["payload"]["files"];
  };
  const json::Value first = get(json::Object({{"notes", ""}, {"../controls", ""}, {"redemption_codes", ""}}));
  EXPECT_EQ(first["notes"]["code"], "DOZ-200");
  EXPECT_EQ(first["notes"]["content"], json::Parse(R"({"content":{"easy":1}})"));
  EXPECT_EQ(first["../controls"]["code"], "DOZ-404");
  EXPECT_EQ(first["redemption_codes"]["code"], "DOZ-404") << "players must have heard of them";
  const json::Value known = json::Object({{"notes", first["notes"]["hash"]}});
  EXPECT_EQ(get(known)["notes"]["code"], "DOZ-304");

  json::Value invented = json::Object();
  for (int i = 0; i <= 200; ++i) invented.Set("invented" + std::to_string(i), "");
  EXPECT_EQ(Ask(client, "metagame.metagameHandler.get", json::Object({{"files", invented}}))["code"],
            "DOZ-400")
      << "everybody else would wait for the answer";
}

// The last answer is kept in the player's document, which is written with each change.
TEST_F(BackendTest, OnlySmallAnswersStayForRepetitions) {
  const auto isKept = [&](size_t size, const std::string& requestId) {
    Write("documents/notes.json", R"({"text":")" + std::string(size, 'x') + "\"}");
    net::TarrowClient client;
    Connect(client);
    const std::string id = Ask(client, "metagame.playerHandler.create")["payload"]["playerPublicID"].Text();
    const json::Value notes = json::Object({{"notes", ""}});
    const json::Value answer = Ask(client, "metagame.metagameHandler.get",
                                   json::Object({{"files", notes}, {"requestId", requestId}}));
    EXPECT_EQ(answer["payload"]["files"]["notes"]["content"]["text"].Text().size(), size);
    return _backend->GetServices().players.Find(id)->data["lastAnswer"]["requestId"] == requestId;
  };
  EXPECT_TRUE(isKept(60'000, std::string(36, 'a')));
  EXPECT_FALSE(isKept(70'000, std::string(36, 'b')));
}

TEST_F(BackendTest, ARepeatedPurchaseIsPaidOnceWhateverHappenedMeanwhile) {
  net::TarrowClient phone, tablet;
  Connect(phone);
  const json::Value created = Ask(phone, "metagame.playerHandler.create")["payload"];
  const auto wallet = [&] {
    return Wallet(*_backend->GetServices().players.Find(created["playerPublicID"].Text()));
  };
  _backend->GetServices().Change([&] {
    wallet().Add("hardCurrency", 1000);
    return true;
  });
  const int64_t gems = wallet().Balance("hardCurrency");
  const auto buy = [&](net::TarrowClient& device, char requestId) {
    return Ask(device, "metagame.gemStoreHandler.buyPack",
               json::Object({{"itemID", "coins1000"},
                             {"accessToken", created["playerAccessToken"]},
                             {"requestId", std::string(36, requestId)}}))["code"];
  };
  EXPECT_EQ(buy(phone, 'a'), "DOZ-200");
  _backend.reset();
  Start({});
  EXPECT_TRUE(Until([&] { return phone.State() == net::TarrowClientState::Inited; }));
  Connect(phone);
  EXPECT_EQ(buy(phone, 'a'), "DOZ-200");
  EXPECT_EQ(wallet().Balance("hardCurrency"), gems - 50);

  Connect(tablet);
  EXPECT_EQ(buy(tablet, 'b'), "DOZ-200");
  EXPECT_EQ(buy(phone, 'a'), "DOZ-200");
  EXPECT_EQ(wallet().Balance("hardCurrency"), gems - 100);
}

TEST_F(BackendTest, StartsInSpiteOfUnreadableFiles) {
  _backend = nullptr;
  const std::pair<const char*, const char*> files[] = {{"event_cycles.json", R"({"bullseye": [{"number": 4)"},
                                                       {"event_cycles.json", R"({"bullseye": []})"},
                                                       {"chat/rooms.json", ""},
                                                       {"chat/rooms.json", R"({"ann": ["room"]})"}};
  for (const auto& [file, content] : files) {
    std::filesystem::create_directories((_folder / file).parent_path());
    Write(file, content);
    const logging::Capture log;
    Start({.hasChat = std::string_view(file).starts_with("chat")});
    EXPECT_TRUE(log.Contains(std::string(file) + ".unreadable")) << file;
    _backend = nullptr;
    EXPECT_EQ(core::ReadFile((_folder / file).string() + ".unreadable"), content);
  }
}

TEST_F(BackendTest, DocumentsWithAMistakeAreNotTakenOver) {
  const auto name = _folder / "documents/events.json";
  const std::string events = core::ReadFile(name).value();
  const auto write = [&](std::string_view from, std::string_view to) {
    std::string text = events;
    core::ReplaceFile(name, text.replace(text.find(from), from.size(), to));
  };
  net::TarrowClient client;
  Connect(client);
  const auto minTour = [&] {
    const json::Value files = json::Object({{"files", json::Object({{"events", ""}})}});
    const json::Value answer = Ask(client, "metagame.metagameHandler.get", files);
    return answer["payload"]["files"]["events"]["content"]["tournaments"]["minTourId"].Text();
  };
  write(R"("tournaments": {"minTourId": "Tour2"})", R"("tournaments": {"minTourId": "Tour9"})");
  EXPECT_EQ(minTour(), "Tour2");

  _backend.reset();
  const auto start = [&]() -> std::string {
    try {
      Start({});
    } catch (const core::Error& error) {
      return error.what();
    }
    return "";
  };
  EXPECT_EQ(start(), "events/tournaments/minTourId: there is no tour Tour9");
  write(R"("bullseye")", R"("bullsEyes")");
  EXPECT_EQ(start(), "events: no member bullseye");
}

TEST_F(BackendTest, GapsInItsOwnDocumentsNeverReachPlayers) {
  const struct {
    const char *document, *member, *text, *error;
  } cases[] = {
      {"daily_quests", "rewards", "", "daily_quests: JSON object has no member rewards"},
      {"daily_quests", "kinds", R"([{"templateId": "WinMatches", "targets": [1]}])",
       "daily_quests/kinds/WinMatches: each difficulty has a target"},
      {"season", "looks", "[]", "season: there is nothing for season-"},
      {"grand_tour", "seasons", "[]", "grand_tour: there is nothing for grand_tour-"},
      {"event_calendar", "blitz", "", "event_calendar/blitz: there is no such event"},
      {"store", "itemPacks", R"([{"packInfo": {"reward": {"items": {"nothing": 1}}}}])",
       "store/itemPacks/packInfo/reward/items: there is no item nothing"},
  };
  net::TarrowClient client;
  Connect(client);
  Ask(client, "metagame.playerHandler.create");
  const auto folder = _folder / "documents";
  const auto change = [&](const auto& mistake) {
    json::Value content = json::ParseFile(folder / (std::string(mistake.document) + ".json"));
    content.Remove(mistake.member);
    if (*mistake.text) content.Set(mistake.member, json::Parse(mistake.text));
    core::ReplaceFile(folder / (std::string(mistake.document) + ".json"), json::Write(content));
  };
  logging::Capture log;
  for (const auto& mistake : cases) {
    const auto file = folder / (std::string(mistake.document) + ".json");
    const std::string former = core::ReadFile(file).value();
    change(mistake);
    for (const char* route : {"questsHandler.getQuests", "trophyRoadHandler.getPlayerProgression"})
      EXPECT_EQ(Ask(client, std::string("metagame.") + route)["code"], "DOZ-200") << mistake.error;
    try {
      Options options;
      options.data = _folder / "other";
      options.content = folder;
      Backend other(options);
      ADD_FAILURE() << "started in spite of: " << mistake.error;
    } catch (const core::Error& error) {
      EXPECT_TRUE(std::string(error.what()).starts_with(mistake.error)) << error.what();
    }
    core::ReplaceFile(file, former);
  }
}

TEST_F(BackendTest, ControlsMakeRoutesFailAndMoveTheClock) {
  net::TarrowClient client;
  Connect(client);
  EXPECT_EQ(Ask(client, "metagame.someHandler.thatDoesNotExist"),
            json::Object({{"code", "DOZ-200"}, {"payload", json::Object()}}));
  Write("controls.json",
        R"({"clock":86400,"answers":{"metagame.a.b":{"code":"DOZ-503","payload":{"until":"<+1h>"}}}})");
  const json::Value closed = Ask(client, "metagame.a.b");
  EXPECT_EQ(closed["code"], "DOZ-503");
  const Clock& clock = _backend->GetServices().clock;
  EXPECT_NEAR(static_cast<double>(clock.Now() - foundation::SystemClock().Now()), 86400, 2);
  const auto until = core::DateTime::Parse(closed["payload"]["until"].Text());
  ASSERT_TRUE(until);
  EXPECT_NEAR(static_cast<double>(until->UnixSeconds() - clock.Now()), 3600, 2);

  const logging::Capture log;
  Write("controls.json", R"({"standInLogins":"true","leastFreeDisk":1e3,"cheat":true})");
  EXPECT_EQ(Ask(client, "metagame.a.b")["code"], "DOZ-200");
  EXPECT_TRUE(log.Contains("standInLogins"));
  EXPECT_FALSE(log.Contains("leastFreeDisk"));
}

TEST_F(BackendTest, PlayersReportTheirOwnMatchesAgainstBots) {
  net::TarrowClient client;
  Connect(client);
  const std::string id = Ask(client, "metagame.playerHandler.create")["payload"]["playerPublicID"].Text();
  const std::string other = _backend->GetServices().players.Create().player.id;
  const auto report = [&](const std::string& winner, const json::Value& loser, int points = 5) {
    const json::Value match = json::Object(
        {{"matchId", "m1"},
         {"replayUrl", nullptr},
         {"winnerPoints", points},
         {"winnerTeam", json::Array({json::Object({{"publicId", winner}, {"tourId", "Tour4"}})})},
         {"loserTeam", json::Array({loser})}});
    return Ask(client, "metagame.localMatchesHandler.matchEnded", match);
  };
  const json::Value bot = json::Object({{"publicId", "bot"}, {"botSkill", "easy"}});
  EXPECT_EQ(report(id, bot)["code"], "DOZ-404") << "the player wasn't sent into any";
  const auto enter = [&] {
    _backend->GetServices().matches.Enter(
        id, json::Object({{"matchId", "m1"}, {"tourId", "Tour1"}, {"localMatchOnly", true}}));
  };
  enter();
  EXPECT_EQ(report(id, bot)["code"], "DOZ-403") << "it can't be over yet";
  EXPECT_EQ(report(id, bot)["code"], "DOZ-404") << "what was refused is over";
  enter();
  _backend->GetServices().clock.Move(60);
  EXPECT_EQ(report(id, bot, 4)["code"], "DOZ-403") << "nobody has won yet";
  enter();
  _backend->GetServices().clock.Move(60);
  EXPECT_EQ(report(other, bot)["code"], "DOZ-403");
  EXPECT_EQ(report(id, json::Object({{"publicId", other}}))["code"], "DOZ-403");
  EXPECT_EQ(report(id, "nobody")["code"], "DOZ-400");
  const json::Value own = report(id, bot)["payload"]["Players"][id];
  EXPECT_EQ(own["trophiesDelta"].Int(), 12);  // as in Tour1's document
  EXPECT_EQ(own["softCurrencyDelta"].Int(), 100);
  // Reported again because the answer was lost.
  const json::Value again = report(id, bot)["payload"]["Players"][id];
  EXPECT_EQ(again["softCurrencyDelta"].Int(), 0);
  EXPECT_EQ(again["softCurrency"], own["softCurrency"]);
}

// Small requests can make large entries, because the match log writes out default values.
TEST_F(BackendTest, AMatchLogHoldsRealMatchesOnly) {
  net::TarrowClient client;
  Connect(client);
  const std::string id = Ask(client, "metagame.playerHandler.create")["payload"]["playerPublicID"].Text();
  const auto report = [&](const char* matchId, int boosters) {
    json::Value own = json::Object({{"publicId", id}, {"boosters", json::Array()}}), drunk = own["boosters"];
    for (int i = 0; i < boosters; ++i) drunk.Add(json::Object());
    own.Set("boosters", drunk);
    const json::Value giant = json::Object({{"publicId", "giant"}, {"botSkill", "easy"}});
    const json::Value match = json::Object(
        {{"matchId", matchId}, {"winnerTeam", json::Array({own})}, {"loserTeam", json::Array({giant})}});
    return Ask(client, "metagame.bossModeHandler.matchFinished", json::Object({{"result", match}}))["code"];
  };
  EXPECT_EQ(report("real", 3), "DOZ-200");
  EXPECT_EQ(report("large", 21'000), "DOZ-400");
  const json::Value log = _backend->GetServices().players.Find(id)->data["matchHistory"];
  ASSERT_EQ(log.Size(), 1u);
  EXPECT_EQ(log[0]["matchId"], "real");
}

TEST_F(BackendTest, LostConnectionFailsAllPendingRequestsAtOnce) {
  Write("controls.json", R"({"answers":{"slow":{"silent":true}}})");
  net::TarrowClient client;
  Connect(client);
  int failed = 0;
  for (int i = 0; i < 3; ++i)
    client.Request("slow", "{}", -1, nullptr, [&](const net::TarrowError&) { ++failed; });
  EXPECT_TRUE(Until([&] { return std::ranges::count(_printed, '\n') == 3; }));
  EXPECT_EQ(failed, 0);
  std::vector<net::TarrowNetWorkState> states;
  const auto connection = client.NetWorkStateChangedEvent.Add(
      [&](net::TarrowNetWorkState state, const net::NetworkError*) { states.push_back(state); });
  _backend.reset();
  EXPECT_TRUE(Until([&] { return !states.empty(); }));
  EXPECT_EQ(failed, 3);
  EXPECT_EQ(states, std::vector{net::TarrowNetWorkState::Disconnected});
  client.Connect("127.0.0.1", _port, "");
  EXPECT_TRUE(Until([&] { return states.size() == 2; }));
  EXPECT_EQ(states[1], net::TarrowNetWorkState::FailToConnect);
}

TEST_F(BackendTest, MatchServersGetDocumentsAndReportEachMatchOnce) {
  foundation::EngineMainThreadDispatcher::Initialize();
  const cluster::Brokers brokers(_folder / "brokers");
  _backend.reset();
  Options options;
  options.discovery = brokers.Discovery();
  options.nats = brokers.Nats();
  Start(options);
  bool ready = false;
  cluster::TarrowClusterServer server(
      brokers.Discovery(), brokers.Nats(), {}, "game1", json::Object({{"port", 3000}}),
      std::make_shared<foundation::SimpleJsonProcessor>(), {}, [&] { ready = true; });
  ASSERT_FALSE(server.Initialize());
  ASSERT_TRUE(Until([&] { return ready; }));

  const auto call = [&]<class Answer>(Answer answer, const char* route, const auto& argument) {
    core::RunUntilEnded(server.RPC<Answer>(
        cluster::Route::FromString(route), argument, [&](const Answer& received) { answer = received; },
        [&](const std::exception& error) { ADD_FAILURE() << error.what(); }));
    return answer;
  };
  protos::MetagameGetArg wanted;
  (*wanted.mutable_files())["notes"] = "";
  const auto documents = call(protos::MetagameGetResponse(), "metagame.metagameRemote.get", wanted);
  EXPECT_EQ(documents.payload().files().at("notes").content(), R"({"content":{"easy":1}})");

  protos::MatchEndedArg match;
  match.set_matchid("m1");
  for (auto* team : {match.mutable_winnerteam(), match.mutable_loserteam()}) {
    Player& player = _backend->GetServices().players.Create().player;
    Wallet(player).Add("trophies", 110);
    team->Add()->set_publicid(player.id);
    team->at(0).set_tourid("Tour2");
  }
  match.add_loserteam()->set_publicid("bot");
  match.mutable_loserteam(1)->set_botskill("easy");
  for (const bool isFirst : {true, false}) {
    const auto result = call(protos::MatchEndedResponse(), "metagame.matchmakingRemote.matchEnded", match);
    const auto& players = result.payload().players();
    const auto &winner = players.at(match.winnerteam(0).publicid()),
               &loser = players.at(match.loserteam(0).publicid());
    EXPECT_EQ(winner.softcurrencydelta(), isFirst ? 330 : 0);
    EXPECT_EQ(winner.softcurrency() - loser.softcurrency(), 330);  // each has paid a fee of 150
    EXPECT_EQ(loser.softcurrencydelta(), isFirst ? -150 : 0);
    EXPECT_EQ(winner.trophies(), 125);
    EXPECT_EQ(loser.trophies(), 105);
    EXPECT_TRUE(players.contains("bot"));
  }

  // Players can change to another string at the match's start only if they own it.
  Services& services = _backend->GetServices();
  Player& player = *services.players.Find(match.winnerteam(0).publicid());
  std::string other;
  for (const auto& [id, card] : services.documents.Configs().ItemsConfig->GetConfigs())
    if (card.IsString() && !Inventory(player, services).items.contains(id)) other = id;
  protos::StringChoiceArg choice;
  choice.set_playerid(player.id);
  choice.set_stringid(other);
  const auto choose = [&] {
    return call(protos::SimpleResponse(), "metagame.matchmakingRemote.stringChosen", choice).code();
  };
  EXPECT_EQ(choose(), "DOZ-403");
  Inventory inventory(player, services);
  inventory.Earn(other, 1);
  inventory.Save();
  EXPECT_EQ(choose(), "DOZ-200");
  // In this match, all play with the simplest string, so no other can be chosen.
  services.matches.Enter(player.id, json::Object(), false);
  EXPECT_EQ(choose(), "DOZ-403");
  choice.set_stringid(std::string(metagame::ItemConfigCollection::ROOKIE_STRING_ID));
  EXPECT_EQ(choose(), "DOZ-200");
  _backend.reset();  // must end before its brokers
}

TEST(WalletTest, PaysInFullOrNotAtAllAndClaimsOnce) {
  Player player{"a", json::Object()};
  Wallet wallet(player);
  wallet.Add("hardCurrency", 10);
  EXPECT_THROW(wallet.Pay("hardCurrency", 11), Refusal);
  EXPECT_THROW(wallet.Pay("hardCurrency", -5), Refusal);
  wallet.Pay("hardCurrency", 4);
  EXPECT_EQ(wallet.Balance("hardCurrency"), 6);
  EXPECT_EQ(wallet.Add("hardCurrency", -20), -6);
  wallet.Claim("gift");
  EXPECT_THROW(wallet.Claim("gift"), Refusal);
  for (const char* match : {"match/1", "match/2", "match/3"}) wallet.Claim(match);
  wallet.ForgetClaims("match/", 2);
  EXPECT_FALSE(wallet.HasClaimed("match/1"));
  for (const char* claim : {"gift", "match/2", "match/3"}) EXPECT_TRUE(wallet.HasClaimed(claim)) << claim;
}

}  // namespace backend
