#include "cluster/child_process.h"
#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/until.h"

namespace app {
namespace {

// The game as players start it, including what only its main function sets up.
class ProgramTest : public core::EngineTest {
 protected:
  cluster::ChildProcess Start(const std::vector<std::string>& options,
                              std::vector<std::string> environment = {}) const {
    const std::filesystem::path program =
        std::filesystem::read_symlink("/proc/self/exe").parent_path() / "rudara";
    std::vector<std::string> command = std::move(environment);
    command.insert(command.begin(), {"env", "RUDARA_DATA=" + core::Folders::Data().string()});
    command.push_back(program);
    command.insert(command.end(), options.begin(), options.end());
    return cluster::ChildProcess(command, core::Folders::Data() / "rudara.log");
  }
  static std::string Written(const char* file) {
    return core::ReadFile(core::Folders::Data() / file).value_or("");
  }
  static bool Has(const char* file, const char* words) {
    return Written(file).find(words) != std::string::npos;
  }
  // Returns false if the game ended before.
  static bool Await(cluster::ChildProcess& game, const std::function<bool()>& holds) {
    return core::testing::Until([&] { return holds() || !game.IsRunning(); }, [] {},
                                std::chrono::milliseconds(50)) &&
           game.IsRunning();
  }
};

TEST_F(ProgramTest, OnlineNewPlayersComeToTheirFirstLesson) {
  for (const char* service : {"metagame", "roomScheduler", "objectStorage", "netMetrics", "chat",
                              "chatHistory", "time", "country", "platform", "etcd", "nats"}) {
    core::Environment::Address address = core::Environment::At(service);
    address.port = 0;  // any free port
    core::Environment::Set(service, address);
  }
  cluster::ChildProcess game = Start(
      {"--online", "--bots", "--frames", core::Folders::Data() / "frames", "--for", "600", "--every", "600"});
  EXPECT_TRUE(Await(game, [] { return Has("backend/events.jsonl", "OnboardingV2_StartTutorial"); }));
  EXPECT_EQ(game.Stop(), 0) << Written("rudara.log");
}

TEST_F(ProgramTest, ItsWindowShowsAMatchUntilItIsClosed) {
  cluster::ChildProcess game =
      Start({"--bots"}, {"SDL_VIDEODRIVER=offscreen", "SDL_AUDIODRIVER=dummy", "LP_NUM_THREADS=1"});
  EXPECT_TRUE(Await(game, [] { return Has("analytics/1.jsonl", "StartMatch"); }));
  EXPECT_EQ(game.Stop(), 0) << Written("rudara.log");
  EXPECT_FALSE(Has("rudara.log", "No window can be opened")) << "two bots have played as text";
}

}  // namespace
}  // namespace app
