#include "app/client/online_player.h"
#include "backend/backend.h"
#include "backend/player_client.h"
#include "backend/services.h"
#include "cluster/brokers.h"
#include "cluster/child_process.h"
#include "engine/core/environment.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "match/netcode/messages/join_messages.h"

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

TEST_F(ServerClusterTest, APlayerFindsHisMatchAndItStarts) {
  const cluster::ChildProcess server = StartServer("g1");
  ASSERT_TRUE(Until([&] { return GetRooms().All().contains("g1"); }));
  core::Environment::Set("metagame", {"127.0.0.1", _backend->Port()});
  const auto player = core::Make<app::OnlinePlayer>();
  auto search = player->FindMatch("Tour1");
  ASSERT_TRUE(Until([&] {
    core::Frame::Run();
    _backend->GetServices().clock.Move(1);
    _backend->Update();
    return search.IsEnded();
  }));
  const match::ClientMatch::Settings found = std::move(search).Take();
  EXPECT_EQ(found.Match.P1.PlayerId, player->Id());
  EXPECT_TRUE(found.Match.P2.IsBot());
  EXPECT_EQ(found.RemoteConfig, match::GameplayRemoteConfig());
  bool hasStarted = false;
  found.Client->OnMatchStarted([&](const match::StartGameMessage&) { hasStarted = true; });
  found.Client->SendReadyForMatch();
  EXPECT_TRUE(Until([&] {
    core::Frame::Run();
    return hasStarted;
  }));
}

}  // namespace
}  // namespace backend
