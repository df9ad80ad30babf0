#include "app/client_start_up.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_log.h"
#include "engine/core/engine_test.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "foundation/tasks/main_thread_dispatcher.h"

namespace app {
namespace {

using ClientStartUp = core::EngineTest;

TEST_F(ClientStartUp, KeepsWhatGoesWrongAndReachesTheMainThread) {
  int calls = 0;
  foundation::MainThreadDispatcher::Dispatch([&] { ++calls; });  // before there is anybody to do it
  StartClientTools();
  core::DispatchQueue::Run();
  EXPECT_EQ(calls, 1);

  const logging::Capture log;
  core::EngineLog::Write(core::LogType::Exception, "the racket broke");
  std::ifstream reports(core::Folders::Data() / "crash_reports.jsonl");
  const std::string text{std::istreambuf_iterator<char>(reports), {}};
  EXPECT_NE(text.find("Exception: the racket broke"), std::string::npos) << text;
}

}  // namespace
}  // namespace app
