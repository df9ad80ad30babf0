#include "platform/api/platform_threading.h"

#include <gtest/gtest.h>

#include "engine/core/dispatch_queue.h"
#include "engine/core/engine_test.h"
#include "engine/core/frame.h"
#include "platform/api/recording_logger.h"

namespace platform {
namespace {

using core::DispatchQueue;

struct PlatformThreadingTest : core::EngineTest {
  std::shared_ptr<RecordingLogger> logger = std::make_shared<RecordingLogger>();
  PlatformThreading threading{logger};
};

TEST_F(PlatformThreadingTest, WorkRunsOnTheThreadItAsksFor) {
  const auto here = threading.Dispatch([] { return 7; });
  EXPECT_EQ(here.Get(), 7);  // done before the call returned

  const auto isMain = [] { return DispatchQueue::IsMainThread(); };
  EXPECT_FALSE(core::RunUntilEnded(threading.Dispatch(isMain, {ThreadType::Background})));

  core::CompletionSource<bool> source;
  const core::Task<bool> fromWorker = source.GetTask();
  const auto nested = [&] {
    threading.Dispatch([&] { source.Complete(DispatchQueue::IsMainThread()); }).Forget();
  };
  threading.Dispatch(nested, {ThreadType::Background}).Forget();
  EXPECT_TRUE(core::RunUntilEnded(fromWorker));
}

TEST_F(PlatformThreadingTest, ErrorsEndTheTask) {
  const auto fail = []() -> int { throw core::Format("no number"); };
  const auto here = threading.Dispatch(fail);
  EXPECT_THROW(here.Get(), core::Format);
  EXPECT_THROW(core::RunUntilEnded(threading.Dispatch(fail, {ThreadType::Background})), core::Format);
  EXPECT_THROW(threading.Dispatch([] {}, {static_cast<ThreadType>(2)}).Get(), core::OutOfRange);
  EXPECT_THROW(threading.DispatchAfter(-1, [] {}).Get(), core::OutOfRange);
}

TEST_F(PlatformThreadingTest, DelaysCountGameTimeAndEndWithTheirToken) {
  core::CancelSource cancel;
  int runs = 0;
  const auto count = [&] { ++runs; };
  const auto kept = threading.DispatchAfter(500, count);
  const auto cancelled = threading.DispatchAfter(500, count, {}, cancel.Token());
  const auto next = threading.DispatchAfter(0, [] {});
  EXPECT_FALSE(next.IsEnded());
  core::Frame::Step(0.3);
  EXPECT_TRUE(next.IsEnded());
  EXPECT_EQ(runs, 0);
  cancel.Cancel();
  EXPECT_TRUE(cancelled.IsCancelled());
  core::Frame::Step(0.3);
  core::Frame::Step(0.3);
  EXPECT_EQ(runs, 1);
  EXPECT_TRUE(kept.IsEnded());
}

TEST_F(PlatformThreadingTest, MainThreadNeedsNoNativeThread) {
  threading.Dispatch([] {}, {ThreadType::Main, true}).Forget();
  ASSERT_EQ(logger->Lines->size(), 1u);
  EXPECT_TRUE(
      logger->Lines->front().starts_with("WARN [Threading] A function dispatched to the main thread"));
}

}  // namespace
}  // namespace platform
