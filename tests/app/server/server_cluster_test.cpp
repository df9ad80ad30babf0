#include "backend/backend.h"
#include "backend/player_client.h"
#include "backend/services.h"
#include "cluster/brokers.h"
#include "cluster/child_process.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "match/assembly/matchmaking/local_gameplay_match_factory.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/messages/join_messages.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "match/simulation/config/gameplay_remote_config.h"
#include "net/game_client_factory.h"

namespace backend {
namespace {

// A back end, and real servers of its cluster: with two rooms each, where matches that nobody joins end soon.
class ServerClusterTest : public ::testing::Test {
 protected:
  ServerClusterTest() {
    std::filesystem::remove_all(_folder);
    std::filesystem::create_directories(_folder);
    _brokers.emplace(_folder / "brokers");
    Options options{.data = _folder / "backend", .content = core::Folders::Content() / "metagame"};
    options.discovery = _brokers->Discovery();
    options.nats = _brokers->Nats();
    _backend.emplace(options);
  }

  cluster::ChildProcess StartServer(const std::string& id) const {
    const std::vector<std::string> command = {
        "env",
        "RUDARA_SERVER_PORT=0",
        "MAX_NUMBER_OF_MATCHES=2",
        "MATCH_ABORT_TIMEOUT=3",
        "CONDUVO_UPDATE_INTERVAL=1",
        "METAGAME_CONFIGS_POLLING_TIME=1",
        "RUDARA_SERVER_ID=" + id,
        "CONDUVO_URL=http://127.0.0.1:" + std::to_string(_backend->RoomSchedulerPort()),
        "RUDARA_TARROW_CLUSTER_SD_ETCD_ENDPOINTS=" + _brokers->Discovery().endpoints,
        "RUDARA_TARROW_CLUSTER_RPC_SERVER_NATS_CONNECT=" + _brokers->Nats().endpoint,
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "rudara-server"};
    return cluster::ChildProcess(command, _folder / (id + ".log"));
  }
  Rooms& GetRooms() { return _backend->GetServices().rooms; }

  const std::filesystem::path _folder = core::Folders::Data() / "server_cluster_test";
  std::optional<cluster::Brokers> _brokers;
  std::optional<Backend> _backend;
};

TEST_F(ServerClusterTest, MatchesGoWhereThereIsRoomAndServersComeAndGo) {
  cluster::ChildProcess first = StartServer("g1"), second = StartServer("g2");
  ASSERT_TRUE(Until([&] { return GetRooms().All().size() == 2; }));

  PlayerClient ann(_backend->Port()), bob(_backend->Port());
  const auto findMatch = [&] {
    ann.Find();
    bob.Find();
    const json::Value found = ann.Next();
    EXPECT_EQ(found["code"], "DOZ-200") << json::ToText(found["msg"]);
    EXPECT_EQ(bob.Next()["matchId"], found["matchId"]);
    return found["port"].Int();
  };
  const int64_t atFirst = findMatch();
  EXPECT_NE(findMatch(), atFirst);

  second.Kill();
  EXPECT_EQ(findMatch(), atFirst);

  EXPECT_TRUE(Until([&] { return GetRooms().All()["g1"].metadata["1"] == json::Value("occupied"); }));
  GetRooms().Terminate("g1");
  EXPECT_TRUE(Until([&] { return GetRooms().All()["g1"].status == "terminating"; }));
  EXPECT_TRUE(first.IsRunning());
  EXPECT_TRUE(Until([&] { return !first.IsRunning(); }));  // after its matches
  EXPECT_FALSE(GetRooms().All().contains("g1"));
}

TEST_F(ServerClusterTest, WhatTheBackEndTellsLeadsIntoTheMatch) {
  const cluster::ChildProcess server = StartServer("g1");
  ASSERT_TRUE(Until([&] { return GetRooms().All().contains("g1"); }));
  PlayerClient ann(_backend->Port());
  ann.Find();
  _backend->GetServices().clock.Move(20);
  _backend->Update();
  const json::Value found = ann.Next();

  const match::LocalGameplayMatchFactory factory(metagame::MetagameConfigCollection::Offline(),
                                                 [](const std::string& name) { return name; });
  const match::MatchmakingData match = factory.CreateMatchmakingData("Tour1", found);
  EXPECT_TRUE(match.GetOpponentProfile(ann.id).IsBot());
  match::NetworkingConfig connection;
  connection.Override(found["protocolConfig"]);
  EXPECT_EQ(match::GameplayRemoteConfig(found["gameplayConfig"]), match::GameplayRemoteConfig());

  const auto client = core::Make<match::GameplayClient>(
      match::ConnectionInfo{found["ip"].Text(), static_cast<int32_t>(found["port"].Int()),
                            found["region"].Text(), match.Match.MatchId},
      net::GameClientFactory(connection)
          .CreateConnectionClient(match::GetConnectionAPI(found["protocolConfig"])));
  bool hasStarted = false;
  client->OnMatchStarted([&](const match::StartGameMessage&) { hasStarted = true; });
  client->Connect(
      ann.accessToken, nullptr, [&](const match::PrepareMatchMessage&) { client->SendReadyForMatch(); },
      [](const match::GameplayErrorMessage& error) { ADD_FAILURE() << error.Message; }, false);
  EXPECT_TRUE(Until([&] {
    core::Frame::Run();
    return hasStarted;
  }));
}

}  // namespace
}  // namespace backend
