#include "backend/http/object_storage_files.h"
#include "cluster/child_process.h"
#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/until.h"
#include "match/assembly/factory/recorded_match.h"
#include "metagame/model/metagame_config_loader.h"

namespace app {
namespace {

const std::vector<std::string> kHiddenWindow{"SDL_VIDEODRIVER=offscreen", "SDL_AUDIODRIVER=dummy",
                                             "LP_NUM_THREADS=1"};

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
  // The services that the game starts get ports of their own.
  static void ChooseFreePorts() {
    for (const char* service : {"metagame", "roomScheduler", "objectStorage", "netMetrics", "chat",
                                "chatHistory", "time", "country", "platform", "etcd", "nats"}) {
      core::Environment::Address address = core::Environment::At(service);
      address.port = 0;
      core::Environment::Set(service, address);
    }
  }
  static std::string Written(const char* file) {
    return core::ReadFile(core::Folders::Data() / file).value_or("");
  }
  static bool Has(const char* file, const char* words) {
    return Written(file).find(words) != std::string::npos;
  }
  // True once the game has noted the event. The back end may only hear of it half a minute later.
  static bool HasNoted(const char* event) {
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator(core::Folders::Data() / "analytics", none))
      if (core::ReadFile(file.path()).value_or("").find(event) != std::string::npos) return true;
    return Has("backend/events.jsonl", event);
  }
  // Returns false if the game ended before.
  static bool Await(cluster::ChildProcess& game, const std::function<bool()>& holds) {
    return core::testing::Until([&] { return holds() || !game.IsRunning(); }, [] {},
                                std::chrono::milliseconds(50)) &&
           game.IsRunning();
  }
};

TEST_F(ProgramTest, OnlineNewPlayersComeToTheirFirstLesson) {
  ChooseFreePorts();
  const std::filesystem::path backend = core::Folders::Data() / "backend";
  std::filesystem::create_directories(backend);
  // Otherwise the back end would refuse events on a small disk.
  core::ReplaceFile(backend / "controls.json", R"({"leastFreeDisk": 0})");
  cluster::ChildProcess game = Start(
      {"--online", "--bots", "--frames", core::Folders::Data() / "frames", "--for", "600", "--every", "600"});
  EXPECT_TRUE(Await(game, [] {
    return HasNoted("OnboardingV2_StartTutorial") && !Written("backend/events.jsonl").empty();
  }));
  EXPECT_EQ(game.Stop(), 0) << Written("rudara.log");
}

TEST_F(ProgramTest, ItsWindowShowsAMatchUntilItIsClosed) {
  cluster::ChildProcess game = Start({"--bots"}, kHiddenWindow);
  EXPECT_TRUE(Await(game, [] { return Has("analytics/1.jsonl", "StartMatch"); }));
  EXPECT_EQ(game.Stop(), 0) << Written("rudara.log");
  EXPECT_FALSE(Has("rudara.log", "No window can be opened")) << "two bots have played as text";
}

TEST_F(ProgramTest, OnlineMatchesAreWatchedByTheirIdsThoughNoServicesRun) {
  ChooseFreePorts();
  const std::string played = "01234567-89ab-4cde-8f01-23456789abcd",
                    unknown = "01234567-89ab-4cde-8f01-23456789abce";
  match::Replay replay = match::testing::RecordBotMatch(1);
  replay.MatchData.TourId = "Tour1";
  replay.Hash = metagame::MetagameConfigLoader::GetGameplayConfigHash();
  const std::vector<uint8_t> file = match::ReplaySerializer::Serialize(replay);
  backend::ObjectStorageFiles(core::Folders::Data() / "backend/objects")
      .Put("rudara-replays-staging/courtfall/replay/" + played + ".qvr", {.isPublic = true},
           {reinterpret_cast<const char*>(file.data()), file.size()});

  cluster::ChildProcess watching = Start({"--replay", played}, kHiddenWindow);
  EXPECT_TRUE(Await(watching, [] { return Has("analytics/1.jsonl", "ReplaySaw"); }));
  EXPECT_EQ(watching.Stop(), 0) << Written("rudara.log");

  cluster::ChildProcess missing = Start({"--replay", unknown}, kHiddenWindow);
  EXPECT_TRUE(
      core::testing::Until([&] { return !missing.IsRunning(); }, [] {}, std::chrono::milliseconds(50)));
  EXPECT_TRUE(Has("rudara.log", (unknown + " can't be shown").c_str())) << Written("rudara.log");
}

}  // namespace
}  // namespace app
