#include "engine/core/workers.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/no_more_threads.h"
#include "engine/core/until.h"

TEST(Workers, OutliveWorkThatFails) {
  logging::Capture log;
  std::atomic<int> done = 0;
  core::Workers workers;
  for (int i = 0; i < 20; ++i) {
    workers.Run([] { throw std::runtime_error("broken"); });
    workers.Run([&] { ++done; });
  }
  workers.Stop();
  EXPECT_EQ(done, 20);
  EXPECT_TRUE(log.Contains("broken"));
}

TEST(Workers, AreAsManyAsWaitAtOnce) {
  const size_t count = std::thread::hardware_concurrency() + 3;
  std::atomic<size_t> waiting = 0;
  core::Workers workers(count);
  for (size_t i = 0; i < count; ++i)
    workers.Run([&] {
      ++waiting;
      EXPECT_TRUE(core::testing::Until([&] { return waiting == count; }, [] {}));
    });
  workers.Stop();
}

TEST(Workers, DoAllWorkWhenTheSystemGivesNoMoreThreads) {
  std::atomic<int> done = 0;
  core::Workers workers;
  const core::testing::NoMoreThreads none;
  for (int i = 0; i < 20; ++i) workers.Run([&] { ++done; });
  workers.Stop();
  EXPECT_EQ(done, 20);
}
