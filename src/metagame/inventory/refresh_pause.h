#pragma once

#include "engine/core/delay.h"
#include "net/metagame/request_options.h"

namespace metagame {

// Clears `waiting` once the refresh has ended, but after a failure only later, or the home screen would ask
// again each second. Whoever awaits the refresh itself needn't wait for that.
inline core::Task<> EndWaiting(core::Task<> refresh, std::shared_ptr<bool> waiting) {
  co_await refresh.Ended();
  if (!refresh.HasSucceeded()) co_await core::RealDelay(net::kPauseAfterFailure);
  *waiting = false;
}

}  // namespace metagame
