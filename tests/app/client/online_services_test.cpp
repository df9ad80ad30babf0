#include "app/client/online_services.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include "app/client/seeker.h"
#include "cluster/brokers.h"
#include "cluster/machine_lock.h"
#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/file_lock.h"
#include "engine/core/files.h"
#include "engine/core/until.h"

namespace app {

struct OnlineServicesTest : core::EngineTest {
  OnlineServicesTest() {
    for (const char* service : kServices) core::Environment::Set(service, {"127.0.0.1", 0});
    const char* usual = std::getenv("RUDARA_DATA");
    if (usual) _usualData = usual;
    setenv("RUDARA_DATA", core::Folders::Data().c_str(), 1);  // for the programs that the services start
  }
  ~OnlineServicesTest() override {
    _usualData ? setenv("RUDARA_DATA", _usualData->c_str(), 1) : unsetenv("RUDARA_DATA");
  }

  static bool Until(const std::function<bool()>& holds) {
    return core::testing::Until(holds, core::Frame::Run);
  }
  static core::FileLock JoinGames() {  // as another running game does
    core::FileLock games(core::Folders::Data() / "games");
    EXPECT_TRUE(games.Share());
    return games;
  }
  static bool IsAnythingThere() {
    return std::ranges::any_of(
        kServices, [](const char* service) { return cluster::Answers(core::Environment::At(service).port); });
  }

  static constexpr const char* kServices[] = {"metagame", "roomScheduler", "objectStorage", "netMetrics",
                                              "chat",     "chatHistory",   "time",          "country",
                                              "platform", "etcd",          "nats"};

 private:
  std::optional<std::string> _usualData;
};

// Everything that `./play --online` starts, on free ports.
TEST_F(OnlineServicesTest, TwoPlayersMeetAndServicesLastUntilTheLastGameEnds) {
  std::filesystem::create_directories(core::Folders::Data() / "backend");
  core::ReplaceFile(core::Folders::Data() / "backend/controls.json", R"({"newPlayer": "seasoned_player"})");
  std::optional<core::FileLock> other = JoinGames();
  std::optional<OnlineServices> services(JoinGames());
  services.reset();  // the game that started the services has closed
  const uint16_t port = core::Environment::At("metagame").port;
  Seeker ann(port), bob(port);
  const auto first = ann.FindMatch(), second = bob.FindMatch();
  ASSERT_TRUE(Until([&] { return first.IsEnded() && second.IsEnded(); }));
  EXPECT_EQ(first.Get().Match.MatchId, second.Get().Match.MatchId);
  EXPECT_EQ(first.Get().Match.Seed, second.Get().Match.Seed);
  EXPECT_NE(first.Get().PublicId, second.Get().PublicId);

  // One player's game ends during the match, and joins it again.
  for (const auto* player : {&first, &second}) player->Get().Client->SendReadyForMatch();
  first.Get().Client->Disconnect();
  const auto again = ann.RejoinMatch();
  ASSERT_TRUE(Until([&] { return again.IsEnded(); }));
  EXPECT_EQ(again.Get().Match.MatchId, second.Get().Match.MatchId);
  EXPECT_EQ(again.Get().Match.Seed, second.Get().Match.Seed);
  bool hasStarted = false;
  again.Get().Client->OnMatchStarted([&](const auto&) { hasStarted = true; });
  again.Get().Client->SendReadyForMatch();
  EXPECT_TRUE(Until([&] { return hasStarted; }));

  // The last game is killed. Once the services notice, new games wait until all services have ended.
  const auto lock = [] { return core::FileLock(core::Folders::Data() / "games"); };
  other.reset();
  EXPECT_TRUE(Until([&] { return !lock().Share(); }));
  EXPECT_TRUE(Until([&] { return lock().Share(); }));
  EXPECT_FALSE(IsAnythingThere());
}

// Otherwise a player's account would be gone as soon as somebody else on this machine closes their game.
TEST_F(OnlineServicesTest, ABackEndOfAnotherFolderIsOnlyUsedIfAnOperatorRunsIt) {
  const uint16_t taken = cluster::FreePort();
  const int other = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), on = 1;
  const sockaddr_in address{
      .sin_family = AF_INET, .sin_port = htons(taken), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  setsockopt(other, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
  ASSERT_EQ(bind(other, reinterpret_cast<const sockaddr*>(&address), sizeof address) | listen(other, 1000),
            0);
  for (const char* service : kServices) core::Environment::Set(service, {"127.0.0.1", taken});

  std::optional<OnlineServices> services(JoinGames());
  EXPECT_EQ(core::Environment::At("metagame").port, taken);
  EXPECT_FALSE(std::filesystem::exists(core::Folders::Data() / "rudara-backend.log"));

  const auto mark = cluster::MachineLock::ForGamesAt(taken);
  services.emplace(JoinGames());
  for (const char* service : kServices) EXPECT_NE(core::Environment::At(service).port, taken) << service;
  services.reset();
  close(other);
}

TEST_F(OnlineServicesTest, ASecondBackEndOnTheSameDataWaitsAndDoesNothing) {
  const auto data = core::Folders::Data();
  std::filesystem::create_directories(data / "backend");
  core::FileLock first(data / "backend/in_use");
  ASSERT_TRUE(first.Take());
  cluster::ChildProcess second(
      {std::filesystem::read_symlink("/proc/self/exe").parent_path() / "rudara-backend"}, data / "log");
  EXPECT_TRUE(Until([&] {
    return core::ReadFile(data / "log").value_or("").find("Another back end works in") != std::string::npos;
  }));
  EXPECT_TRUE(second.IsRunning());
  EXPECT_FALSE(std::filesystem::exists(data / "backend/brokers"));
  EXPECT_EQ(core::Environment::At("metagame").port, 0);
}

// Operators search the output for lines of this level.
TEST_F(OnlineServicesTest, ABackEndThatCantStartLogsTheReasonAsAnError) {
  const auto log = core::Folders::Data() / "log";
  cluster::ChildProcess backEnd(
      {std::filesystem::read_symlink("/proc/self/exe").parent_path() / "rudara-backend", "--key", "FILE"},
      log);
  ASSERT_TRUE(Until([&] { return !backEnd.IsRunning(); }));
  const std::string output = core::ReadFile(log).value(), line = output.substr(0, output.find('\n'));
  for (const char* part : {R"("level":"Error")", "--certificate and --key go together"})
    EXPECT_NE(line.find(part), line.npos) << output;
}

}  // namespace app
