#include "app/client/seeker.h"
#include "backend/backend.h"
#include "backend/player_client.h"
#include "backend/services.h"
#include "cluster/brokers.h"
#include "cluster/child_process.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "match/netcode/messages/join_messages.h"

namespace backend {
namespace {

// A back end with real match servers in a cluster. Each has two rooms, and matches that nobody joins end
// soon.
class ServerClusterTest : public core::EngineTest {
 protected:
  ServerClusterTest() {
    std::filesystem::create_directories(_folder / "backend");
    SetNewPlayer("new_player");
    _brokers.emplace(_folder / "brokers");
    Options options{.data = _folder / "backend", .content = core::Folders::Content() / "metagame"};
    options.discovery = _brokers->Discovery();
    options.nats = _brokers->Nats();
    _backend.emplace(options);
  }

  cluster::ChildProcess StartServer(const std::string& id) const {
    const std::vector<std::string> command = {
        "env",
        "RUDARA_SERVER_HOST=127.0.0.2",  // players may reach a server at any address of its machine
        "RUDARA_SERVER_PORT=0",
        "MAX_NUMBER_OF_MATCHES=2",
        "MATCH_ABORT_TIMEOUT=3",
        "GAMEPLAY_DISCONNECT_TIMEOUT=1000",
        "CONDUVO_UPDATE_INTERVAL=1",
        "RUDARA_DATA=" + _folder.string(),
        "RUDARA_SERVER_ID=" + id,
        "CONDUVO_URL=http://127.0.0.1:" + std::to_string(_backend->RoomSchedulerPort()),
        "RUDARA_TARROW_CLUSTER_SD_ETCD_ENDPOINTS=" + _brokers->Discovery().endpoints,
        "RUDARA_TARROW_CLUSTER_RPC_SERVER_NATS_CONNECT=" + _brokers->Nats().endpoint,
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "rudara-server"};
    return cluster::ChildProcess(command, _folder / (id + ".log"));
  }
  void SetNewPlayer(const char* document) const {
    core::ReplaceFile(_folder / "backend/controls.json",
                      json::Write(json::Object({{"newPlayer", document}})));
  }
  Rooms& GetRooms() { return _backend->GetServices().rooms; }

  const std::filesystem::path _folder = core::Folders::Data();
  std::optional<cluster::Brokers> _brokers;
  std::optional<Backend> _backend;
};

TEST_F(ServerClusterTest, MatchesGoWhereThereIsRoomAndServersComeAndGo) {
  cluster::ChildProcess first = StartServer("g1"), second = StartServer("g2");
  ASSERT_TRUE(Until([&] { return GetRooms().All().size() == 2; }));

  SetNewPlayer("seasoned_player");  // new players only meet bots
  const uint16_t port = _backend->Port();
  const auto findMatch = [](PlayerClient&& ann, PlayerClient&& bob) {
    ann.Find();
    bob.Find();
    const json::Value found = ann.Next();
    EXPECT_EQ(found["code"], "DOZ-200") << json::ToText(found["msg"]);
    EXPECT_EQ(bob.Next()["matchId"], found["matchId"]);
    return found["port"].Int();
  };
  // All players connect before the first search, as that may take longer than a room stays reserved.
  PlayerClient players[] = {PlayerClient(port), PlayerClient(port), PlayerClient(port), PlayerClient(port)};
  const int64_t atFirst = findMatch(std::move(players[0]), std::move(players[1]));
  EXPECT_NE(findMatch(std::move(players[2]), std::move(players[3])), atFirst);

  second.Kill();
  EXPECT_EQ(findMatch(PlayerClient(port), PlayerClient(port)), atFirst);

  // The next report may be from before that match, the one after it can't.
  for (int report = 0; report < 2; ++report) {
    const int64_t last = GetRooms().All()["g1"].heard;
    EXPECT_TRUE(Until([&] { return GetRooms().All()["g1"].heard > last; }));
  }
  // The server must report its free rooms soon, not only when it next looks for new documents.
  EXPECT_TRUE(Until([&] { return GetRooms().All()["g1"].runningMatches == 0; }));
  _backend->GetServices().clock.Move(10);  // the back end's reservations of the rooms run out
  EXPECT_EQ(findMatch(PlayerClient(port), PlayerClient(port)), atFirst);
  GetRooms().Terminate("g1");
  EXPECT_TRUE(Until([&] { return GetRooms().All()["g1"].status == "terminating"; }));
  EXPECT_TRUE(first.IsRunning());
  EXPECT_TRUE(Until([&] { return !first.IsRunning(); }));  // after the last of its matches
  EXPECT_FALSE(GetRooms().All().contains("g1"));
}

TEST_F(ServerClusterTest, AServerThatDiesTakesOnlyItsOwnMatchAlong) {
  const auto pass = [&](const std::function<bool()>& holds) {
    return Until([&] {
      core::Frame::Run();
      return holds();
    });
  };
  struct Playing {
    explicit Playing(uint16_t port) : player(port) {}
    app::Seeker player;
    match::ClientMatch::Settings match;
    core::Connection lost;
    bool hasStarted = false, isLost = false;
    int states = 0;
  };
  const auto play = [&](Playing& one) {
    auto search = one.player.FindMatch();
    ASSERT_TRUE(pass([&] { return search.IsEnded(); }));  // new players only meet bots
    one.match = std::move(search).Take();
    EXPECT_EQ(one.match.Match.P1.PlayerId, one.player.id);
    EXPECT_TRUE(one.match.Match.P2.IsBot());
    EXPECT_EQ(one.match.RemoteConfig, match::GameplayRemoteConfig::Online());
    match::GameplayClient& client = *one.match.Client;
    client.OnMatchStarted([&one](const match::StartGameMessage&) { one.hasStarted = true; });
    client.OnPlayerStateChange([&one](match::INetworkReader&) { ++one.states; });
    one.lost = client.OnDisconnectedHandler.Add([&one] { one.isLost = true; });
    client.SendReadyForMatch();
    EXPECT_TRUE(pass([&] { return one.hasStarted; }));
  };

  cluster::ChildProcess servers[] = {StartServer("g1"), StartServer("g2"), StartServer("g3")};
  ASSERT_TRUE(Until([&] { return GetRooms().All().size() == 3; }));
  const uint16_t port = _backend->Port();
  Playing players[]{Playing(port), Playing(port), Playing(port)};
  for (Playing& one : players) play(one);
  for (const char* id : {"g1", "g2", "g3"})
    EXPECT_TRUE(Until([&] { return GetRooms().All()[id].runningMatches == 1; })) << id;

  servers[1].Kill();
  const auto count = [&] { return std::ranges::count_if(players, &Playing::isLost); };
  EXPECT_TRUE(pass([&] { return count() == 1; }));
  for (Playing& one : players) one.states = 0;
  EXPECT_TRUE(
      pass([&] { return std::ranges::count_if(players, [](auto& one) { return one.states > 1; }) == 2; }));
  EXPECT_EQ(count(), 1);
  Playing late(port);
  play(late);
}

}  // namespace
}  // namespace backend
