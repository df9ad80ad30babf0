#pragma once

#include "engine/core/delay.h"
#include "net/metagame/request_options.h"

namespace metagame {

// Clears `waiting` once the refresh has ended. After a failure this pauses first, or the home screen would
// ask again each second. Callers that await the refresh itself aren't held up.
inline core::Task<> EndWaiting(core::Task<> refresh, std::shared_ptr<bool> waiting) {
  co_await refresh.Ended();
  if (!refresh.HasSucceeded()) co_await core::RealDelay(net::kPauseAfterFailure);
  *waiting = false;
}

}  // namespace metagame
