/*
 * Checks the times of a bullseye event at the seconds where its state changes, with a clock that
 * stands still. Each row sets the time, whether the player takes part and the tickets left, and
 * expects three answers.
 */
#include "metagame/model/events/bullseye.h"

#include <gtest/gtest.h>

#include "../clock_at.h"

namespace metagame {
namespace {

TEST(BullseyeTest, TicketsHoldALittleLongerThanTheEvent) {
  const struct {
    int64_t now;
    bool active;
    int32_t tickets;
    bool isActive, isAvailable, canStart;
  } cases[] = {
      {50, false, 0, false, true, false}, {100, false, 0, false, true, true},
      {199, true, 0, true, true, false},  {200, true, 0, false, true, false},
      {200, true, 1, true, true, false},  {201, false, 0, false, false, false},
      {300, true, 1, false, true, false}, {301, true, 1, false, false, false},
  };
  for (const auto& [now, active, tickets, isActive, isAvailable, canStart] : cases) {
    const Bullseye bullseye{.Active = active,
                            .Tickets = tickets,
                            .StartTime = 10,
                            .OpenTime = 100,
                            .CloseTime = 200,
                            .EndTime = 300};
    const ClockAt clock(now);
    EXPECT_EQ(BullseyeExtensions::IsActive(bullseye, clock), isActive) << now;
    EXPECT_EQ(BullseyeExtensions::IsAvailable(bullseye, clock), isAvailable) << now;
    EXPECT_EQ(BullseyeExtensions::EventCanStart(bullseye, clock), canStart) << now;
  }
  // The hours count down to `CloseTime`, not to `EndTime`: 90,000 less 24 hours of 3600 seconds is
  // 3600.
  const Bullseye soon{.CloseTime = 90'000, .EndTime = 100'000};
  EXPECT_FALSE(BullseyeExtensions::IsLastHours(soon, ClockAt(3599), 24));
  EXPECT_TRUE(BullseyeExtensions::IsLastHours(soon, ClockAt(3600), 24));
}

}  // namespace
}  // namespace metagame
