/*
 * Reads the device's time, either as it is or shifted by a constant. SafeClock measures its
 * distance from the reference once, at construction, and subtracts it from later readings.
 */
#include "foundation/time/clock.h"

namespace foundation {

namespace {
// Returns a - b, but wraps around instead of overflowing, because reference times come from outside.
int64_t Difference(int64_t a, int64_t b) {
  // Unsigned subtraction wraps by definition, while signed overflow would be undefined.
  return static_cast<int64_t>(static_cast<uint64_t>(a) - static_cast<uint64_t>(b));
}
}  // namespace

int64_t SystemClock::Now() const { return core::DateTime::Now().UnixSeconds(); }
int64_t SystemClock::NowInMilliseconds() const { return core::DateTime::Now().UnixMilliseconds(); }
std::string SystemClock::UTCDateTimeNow() const { return core::DateTime::Now().Format(); }

SafeClock::SafeClock(int64_t safeReference) : _offset(Difference(MillisecondsSinceEpoch(), safeReference)) {}

int64_t SafeClock::MillisecondsSinceEpoch() { return core::DateTime::Now().UnixMilliseconds(); }
// With a device time of 10,000 ms and a reference of 4,000 the offset is 6,000. When the device
// shows 12,500, this gives 6,500 / 1000 = 6.
int64_t SafeClock::Now() const { return Difference(MillisecondsSinceEpoch(), _offset) / 1000; }
int64_t SafeClock::NowInMilliseconds() const { return Now() * 1000; }
std::string SafeClock::UTCDateTimeNow() const { return SystemClock().UTCDateTimeNow(); }

core::DateTime ToDateTime(const IClock& clock) { return core::DateTime::FromUnixSeconds(clock.Now()); }

}  // namespace foundation
