#pragma once

#include "engine/core/date_time.h"

namespace foundation {

// The current time as the game sees it.
class IClock {
 public:
  virtual ~IClock() = default;
  virtual int64_t Now() const = 0;  // Unix time in seconds
  virtual int64_t NowInMilliseconds() const = 0;
  virtual std::string UTCDateTimeNow() const = 0;  // 12/18/2026 11:02:41
};

// The device's own time.
class SystemClock final : public IClock {
 public:
  int64_t Now() const override;
  int64_t NowInMilliseconds() const override;
  std::string UTCDateTimeNow() const override;
};

// The device's time, shifted once to agree with a trusted time. If the trusted time is 0, the clock counts
// from its creation.
class SafeClock final : public IClock {
 public:
  explicit SafeClock(int64_t safeReference);  // the trusted time now, Unix milliseconds

  int64_t Now() const override;
  int64_t NowInMilliseconds() const override;   // rounded down to seconds
  std::string UTCDateTimeNow() const override;  // the device's time, not shifted

  static int64_t MillisecondsSinceEpoch();

 private:
  int64_t _offset;
};

core::DateTime ToDateTime(const IClock& clock);

}  // namespace foundation
