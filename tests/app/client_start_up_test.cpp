#include "app/client_start_up.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_log.h"
#include "engine/core/engine_test.h"
#include "engine/core/files.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "foundation/tasks/main_thread_dispatcher.h"

namespace app {
namespace {

using ClientStartUp = core::EngineTest;

TEST_F(ClientStartUp, KeepsCrashReportsAndReachesTheMainThread) {
  int calls = 0;
  // Waits until there is a main thread's dispatcher.
  foundation::MainThreadDispatcher::Dispatch([&] { ++calls; });
  StartClientTools();
  core::DispatchQueue::Run();
  EXPECT_EQ(calls, 1);

  const logging::Capture log;
  core::EngineLog::Write(core::LogType::Exception, "the racket broke");
  std::ifstream reports(core::Folders::Data() / "crash_reports.jsonl");
  const std::string text{std::istreambuf_iterator<char>(reports), {}};
  EXPECT_NE(text.find("Exception: the racket broke"), std::string::npos) << text;
}

TEST_F(ClientStartUp, ProgramsSideBySideHaveFoldersOfTheirOwnAndTheSameServices) {
  const auto shared = core::Folders::Data();
  core::ReplaceFile(shared / "environment.json", "{}");
  for (const auto& folder : {shared, shared / "client2", shared / "client3"}) {
    core::Folders::SetData(shared);
    ClaimDataFolder({});
    EXPECT_EQ(core::Folders::Data(), folder);
    EXPECT_EQ(core::ReadFile(folder / "environment.json"), "{}");
  }
}

TEST_F(ClientStartUp, StartingAgainWhileTheGameStillEndsKeepsTheAccount) {
  const auto shared = core::Folders::Data();
  std::optional<core::FileLock> lock(shared / "in_use");
  ASSERT_TRUE(lock->Take());
  std::jthread ending([&] {
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    lock.reset();
  });
  ClaimDataFolder(std::chrono::minutes(1));
  EXPECT_EQ(core::Folders::Data(), shared);
}

}  // namespace
}  // namespace app
