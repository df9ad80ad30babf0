#include "foundation/network/network_utils.h"

#include <gtest/gtest.h>

using foundation::NetworkUtils;

TEST(NetworkUtils, BacksOffWithinTheUpperHalfOfADoublingDelay) {
  struct Case {
    int32_t retry, low, high;
  };
  for (const auto& [retry, low, high] : {Case{0, 0, 0},
                                         {1, 500, 1000},
                                         {2, 1000, 2000},
                                         {3, 2000, 4000},
                                         {4, 2500, 5000},
                                         {INT32_MAX, 2500, 5000}}) {
    std::set<int32_t> drawn;
    for (int i = 0; i < 200; ++i) drawn.insert(NetworkUtils::CalculateRetryBackoffInMs(retry, 1000, 5000));
    EXPECT_GE(*drawn.begin(), low);
    EXPECT_LE(*drawn.rbegin(), high);
    EXPECT_TRUE(high == 0 || drawn.size() > 50) << retry;
  }
  const float seconds = NetworkUtils::CalculateRetryBackoff(1, 0.5f, 2);
  EXPECT_TRUE(seconds >= 0.25f && seconds <= 0.5f) << seconds;
}
