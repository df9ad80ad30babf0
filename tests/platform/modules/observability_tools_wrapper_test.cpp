/*
 * Drives crash reporting with a fake SDK that writes down the calls it gets. Messages, engine
 * errors and exceptions sent before the SDK is ready are held, survive starts that don't succeed
 * and go out in their order after one that does. Later steps change the configuration and watch
 * what is still sent. The last test has several threads add actions while the helper turns ready.
 */
#include "platform/modules/observability_tools_wrapper.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "platform/modules/observability_tool_helper.h"

using namespace platform;

namespace {

struct FakeSdk : ICrashReportingSdk {
  std::vector<std::string> calls;
  core::CompletionSource<DependencyStatus> check;
  bool fails = false;

  core::Task<DependencyStatus> CheckAndFixDependencies() override { return check.GetTask(); }
  void CreateDefaultApp() override {
    if (fails) throw core::InvalidOperation("no app");
  }
  void SetCrashCollectionEnabled(bool) override {}
  void Log(const std::string& message) override { calls.push_back(message); }
  void SetCustomKey(const std::string& key, const std::string& value) override {
    // StartSession keys are left out, so the exact lists compared below needn't mention them.
    if (!key.starts_with("StartSession")) calls.push_back(key + "=" + value);
  }
  void SetUserId(const std::string& id) override { calls.push_back("user " + id); }
  void RecordException(const std::string& type, const std::string& message) override {
    calls.push_back(type + " " + message);
  }
  void SetAnalyticsCollectionEnabled(bool) override {}
  void SetAnalyticsUserId(const std::string&) override {}
  void LogEvent(const std::string& name, const json::Value&) override { calls.push_back("event " + name); }

  // Empties the record, so each comparison sees just the calls since the one before.
  std::vector<std::string> Take() { return std::exchange(calls, {}); }
};

using Calls = std::vector<std::string>;

}  // namespace

// The wrapper starts once per process, so a single test covers its whole life.
TEST(ObservabilityToolsWrapper, FromTheFirstCallToTheLast) {
  const logging::Capture log(logging::Level::Fatal);
  const auto sdk = std::make_shared<FakeSdk>();
  // Not held for later: with no SDK given, this text is missing from the first list of sent calls.
  ObservabilityToolsWrapper::Log("a program without crash reporting");
  EXPECT_TRUE(ObservabilityToolsWrapper::InitializeLibs().IsEnded());

  int quits = 0;
  FirebaseWrapper::Use({sdk, nullptr, nullptr, [&] { ++quits; }});
  ObservabilityToolsWrapper::Initialize();
  // A second call changes nothing; the engine error below is still sent once.
  ObservabilityToolsWrapper::Initialize();
  ObservabilityToolsWrapper::Log("first");
  core::EngineLog::Write(core::LogType::Warning, "ignored");
  core::EngineLog::Write(core::LogType::Error, "second");
  ObservabilityToolsWrapper::RecordException(core::Format("third"), {{"where", "here"}});

  // If the start fails, calls keep waiting for the next one.
  auto start = ObservabilityToolsWrapper::InitializeLibs();
  // An unavailable dependency ends the start without failure, while the exception from
  // CreateDefaultApp fails it; neither sends a held call.
  sdk->check.Complete(DependencyStatus::Unavailable);
  EXPECT_TRUE(start.IsEnded() && !start.HasFailed());
  sdk->check = {};
  sdk->fails = true;
  start = ObservabilityToolsWrapper::InitializeLibs();
  sdk->check.Complete(DependencyStatus::Available);
  EXPECT_TRUE(start.HasFailed());
  EXPECT_EQ(sdk->Take(), Calls());
  sdk->fails = false;
  // The check is still completed from the attempt before, so this start ends at once.
  start = ObservabilityToolsWrapper::InitializeLibs();
  EXPECT_TRUE(start.IsEnded() && !start.HasFailed());
  EXPECT_EQ(sdk->Take(), (Calls{"first", "Error: second\n", "ErrorKey_where=here", "core.Format third"}));
  EXPECT_EQ(log.Lines().size(), 1u);

  // Under this configuration events and explicit exceptions are dropped, but session properties
  // and engine errors still go out. LogType::Exception asks to quit, LogType::Error doesn't.
  FirebaseWrapper::UpdateConfig(FirebaseWrapperConfigs{.EnableLogs = false, .EnableQuitOnNonFatal = true});
  ObservabilityToolsWrapper::LogEvent("silent");
  ObservabilityToolsWrapper::RecordException(core::Format("silent"), {{"silent", ""}});
  ObservabilityToolsWrapper::AddSessionProperty("tier", "high");
  core::EngineLog::Write(core::LogType::Error, "no reason to quit");
  EXPECT_EQ(quits, 0);
  core::EngineLog::Write(core::LogType::Exception, "boom", "at f");
  EXPECT_EQ(quits, 1);
  EXPECT_EQ(sdk->Take(), (Calls{"tier=high", "Error: no reason to quit\n",
                                "Forcing app to be closed on non fatal.", "Exception: boom\nat f"}));
  FirebaseWrapper::UpdateConfig(std::nullopt);
  EXPECT_THROW(throw WithObservability(core::Overflow("x")), core::Overflow);
  EXPECT_EQ(sdk->Take(), Calls{"core.Overflow x"});
}

TEST(ObservabilityToolHelper, KeepsEachThreadsOrderWhileItTurnsReady) {
  ObservabilityToolHelper helper;
  constexpr int Count = 2000;
  std::mutex mutex;
  std::array<std::vector<int>, 3> seen;
  std::vector<std::thread> threads;
  for (size_t t = 0; t < seen.size(); ++t)
    threads.emplace_back([&, t] {
      for (int i = 0; i < Count; ++i)
        helper.RunWhenInitialized([&, t, i] {
          std::lock_guard lock(mutex);
          seen[t].push_back(i);
        });
    });
  EXPECT_TRUE(helper.BeginStart());
  EXPECT_FALSE(helper.BeginStart());
  // Runs while the threads may still be adding, so actions can arrive before, during and after the
  // switch.
  helper.ExecuteDelayedActions();
  helper.FinishStart();
  for (std::thread& thread : threads) thread.join();
  // 2000 numbers per thread show that nothing was lost, and their sorted order shows that a
  // thread's actions ran in the order it added them.
  for (const auto& numbers : seen) {
    EXPECT_EQ(numbers.size(), static_cast<size_t>(Count));
    EXPECT_TRUE(std::ranges::is_sorted(numbers));
  }
}
