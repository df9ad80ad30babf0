#pragma once

#include "engine/core/dispatch_queue.h"

namespace core::testing {

// Waits for something that other threads or programs do. `meanwhile` runs between two checks. Returns false
// after five minutes, which is meant for what hangs, never for what is slow.
inline bool Until(const std::function<bool()>& holds,
                  const std::function<void()>& meanwhile = DispatchQueue::Run,
                  std::chrono::microseconds pause = std::chrono::milliseconds(1)) {
  for (const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(5); !holds(); meanwhile()) {
    if (std::chrono::steady_clock::now() > end) return false;
    std::this_thread::sleep_for(pause);
  }
  return true;
}

}  // namespace core::testing
