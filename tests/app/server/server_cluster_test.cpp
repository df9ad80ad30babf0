#include "backend/backend.h"
#include "backend/player_client.h"
#include "backend/services.h"
#include "cluster/brokers.h"
#include "cluster/child_process.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"

namespace backend {
namespace {

// Two servers with two rooms each, where matches that nobody joins end soon.
TEST(ServerClusterTest, MatchesGoWhereThereIsRoomAndServersComeAndGo) {
  const auto folder = core::Folders::Data() / "server_cluster_test";
  std::filesystem::remove_all(folder);
  const cluster::Brokers brokers(folder / "brokers");
  Options options{.data = folder / "backend", .content = core::Folders::Content() / "metagame"};
  options.discovery = brokers.Discovery();
  options.nats = brokers.Nats();
  Backend backend(options);
  const auto start = [&](const std::string& id) {
    const std::vector<std::string> command = {
        "env",
        "RUDARA_SERVER_PORT=0",
        "MAX_NUMBER_OF_MATCHES=2",
        "MATCH_ABORT_TIMEOUT=3",
        "CONDUVO_UPDATE_INTERVAL=1",
        "METAGAME_CONFIGS_POLLING_TIME=1",
        "RUDARA_SERVER_ID=" + id,
        "CONDUVO_URL=http://127.0.0.1:" + std::to_string(backend.RoomSchedulerPort()),
        "RUDARA_TARROW_CLUSTER_SD_ETCD_ENDPOINTS=" + brokers.Discovery().endpoints,
        "RUDARA_TARROW_CLUSTER_RPC_SERVER_NATS_CONNECT=" + brokers.Nats().endpoint,
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "rudara-server"};
    return cluster::ChildProcess(command, folder / (id + ".log"));
  };
  cluster::ChildProcess first = start("g1"), second = start("g2");
  const Rooms& rooms = backend.GetServices().rooms;
  ASSERT_TRUE(Until([&] { return rooms.All().size() == 2; }));

  PlayerClient ann(backend.Port()), bob(backend.Port());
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

  EXPECT_TRUE(Until([&] { return rooms.All()["g1"].metadata["1"] == json::Value("occupied"); }));
  backend.GetServices().rooms.Terminate("g1");
  EXPECT_TRUE(Until([&] { return rooms.All()["g1"].status == "terminating"; }));
  EXPECT_TRUE(first.IsRunning());
  EXPECT_TRUE(Until([&] { return !first.IsRunning(); }));  // after its matches
  EXPECT_FALSE(rooms.All().contains("g1"));
}

}  // namespace
}  // namespace backend
