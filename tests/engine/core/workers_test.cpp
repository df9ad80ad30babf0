#include "engine/core/workers.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/no_more_threads.h"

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

TEST(Workers, DoAllWorkWhenTheSystemGivesNoMoreThreads) {
  std::atomic<int> done = 0;
  core::Workers workers;
  const core::testing::NoMoreThreads none;
  for (int i = 0; i < 20; ++i) workers.Run([&] { ++done; });
  workers.Stop();
  EXPECT_EQ(done, 20);
}
