/*
 * Computes randomized, growing waits between retries, in milliseconds or seconds.
 */
#include "foundation/network/network_utils.h"

#include "engine/core/numbers.h"
#include "engine/core/shared_random.h"

namespace foundation {

int32_t NetworkUtils::CalculateRetryBackoffInMs(int32_t retry, int32_t delay, int32_t maxDelay) {
  if (retry <= 0) return 0;
  int64_t cap = delay;
  // For retry 3 with a delay of 1000 and a high maximum, cap goes 1000, 2000, 4000, and the result
  // lies between 2000 and 4000. Stopping at maxDelay keeps cap from overflowing.
  for (int32_t i = 1; i < retry && cap > 0 && cap < maxDelay; ++i) cap *= 2;
  const int64_t half = std::min<int64_t>(cap, maxDelay) / 2;
  return core::TruncToInt32(
      std::ceil(core::SharedRandom::Value() * static_cast<float>(half) + static_cast<float>(half)));
}

float NetworkUtils::CalculateRetryBackoff(int32_t retry, float delay, float maxDelay) {
  const auto milliseconds = [](float seconds) { return core::TruncToInt32(std::nearbyint(seconds * 1000)); };
  return static_cast<float>(CalculateRetryBackoffInMs(retry, milliseconds(delay), milliseconds(maxDelay))) /
         1000;
}

}  // namespace foundation
