#include "foundation/time/clock.h"

#include <gtest/gtest.h>

using namespace foundation;

TEST(Clock, TheSafeClockAgreesWithItsReference) {
  const SystemClock system;
  const SafeClock ahead(system.NowInMilliseconds() + 3'600'000), counter(0);
  EXPECT_NEAR(static_cast<double>(ahead.Now() - system.Now()), 3600, 1);
  EXPECT_EQ(ahead.NowInMilliseconds() % 1000, 0);
  EXPECT_EQ(counter.Now(), 0);
  EXPECT_EQ(ToDateTime(counter), core::DateTime::UnixEpoch);

  // The text shows the device's time, whatever the reference.
  const auto shown = core::DateTime::Parse(ahead.UTCDateTimeNow());
  ASSERT_TRUE(shown);
  EXPECT_NEAR(static_cast<double>(shown->UnixSeconds() - system.Now()), 0, 1);

  for (const int64_t far : {INT64_MIN, INT64_MAX})
    SafeClock(far).Now();  // a bad server must not stop the game
}
