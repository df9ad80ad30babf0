#pragma once

namespace foundation {

struct NetworkUtils {
  // How long to wait before retry 1, 2, 3...: doubles each time up to maxDelay, and is drawn from the upper
  // half of that, so that clients which failed together don't return together. 0 for retry 0.
  static int32_t CalculateRetryBackoffInMs(int32_t retry, int32_t delay, int32_t maxDelay);
  static float CalculateRetryBackoff(int32_t retry, float delay, float maxDelay);  // in seconds
};

}  // namespace foundation
