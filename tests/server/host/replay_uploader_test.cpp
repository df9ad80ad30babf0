#include "server/host/replay_uploader.h"

#include <gtest/gtest.h>

#include <future>

#include "engine/core/engine_test.h"
#include "engine/core/environment.h"
#include "engine/core/files.h"
#include "engine/core/log.h"
#include "server/remote/http_recorder.h"

namespace server {
namespace {

// A server that ends waits for it.
TEST(LocalReplayUploader, IsBusyUntilTheFileIsThere) {
  const auto folder = core::Folders::Data() / "replay_uploader_test";
  std::filesystem::remove_all(folder);
  LocalReplayUploader uploader(folder);
  EXPECT_TRUE(uploader.IsIdle());
  std::promise<std::vector<uint8_t>> written;
  uploader.Upload("m1.qvr", [&] { return written.get_future().get(); });
  EXPECT_FALSE(uploader.IsIdle());
  written.set_value({'o', 'k'});
  while (!uploader.IsIdle()) std::this_thread::yield();
  EXPECT_EQ(core::ReadFile(folder / "m1.qvr"), "ok");
}

struct ReplayUploaderTest : core::EngineTest {};

TEST_F(ReplayUploaderTest, ReplaysWaitWhileTheStorageIsAway) {
  HttpRecorder storage;
  const auto port = storage.Url().substr(storage.Url().rfind(':') + 1);
  core::Environment::Set("objectStorage", {"127.0.0.1", static_cast<uint16_t>(std::stoi(port))});
  storage.AnswerWith(503, "");
  logging::Capture log;
  ReplayUploader uploader("replays", "key", "secret");
  uploader.Upload("m1.qvr", [] { return std::vector<uint8_t>{'o', 'k'}; });
  const auto until = [](const std::function<bool()>& holds) {
    while (!holds()) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
      core::Frame::Step(0.1);
    }
  };
  until([&] { return storage.Take().size() == 1; });
  storage.AnswerWith(200, "");
  until([&] { return uploader.IsIdle(); });
  EXPECT_EQ(storage.Take(), std::vector<std::string>{"/courtfall/replay/m1.qvr ok"});
  EXPECT_EQ(log.Lines().size(), 1u);
}

}  // namespace
}  // namespace server
