/*
 * A clock for tests that stands still at the chosen second until the test assigns `now` again.
 */
#pragma once

#include "foundation/time/clock.h"

namespace metagame {

struct ClockAt : foundation::IClock {
  explicit ClockAt(int64_t now) : now(now) {}
  int64_t Now() const override { return now; }
  int64_t NowInMilliseconds() const override { return now * 1000; }
  std::string UTCDateTimeNow() const override { return {}; }
  int64_t now;
};

}  // namespace metagame
