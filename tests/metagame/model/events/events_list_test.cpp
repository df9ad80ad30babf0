/*
 * Builds a list of events from JSON and moves a shared clock past their dates. Events aren't moved
 * between `Upcoming` and `Ongoing` by time alone: `ShouldUpdate` reports that one has begun, and
 * `Rebuild` then sorts the list again.
 */
#include "metagame/model/events/events_list.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "metagame/model/clock_at.h"

namespace metagame {
namespace {

// An event that starts, ends and is removed at these seconds.
json::Value Event(const char* id, const char* type, int64_t start, int64_t end, int64_t removal) {
  const auto date = [](int64_t seconds) {
    return core::DateTime::FromUnixSeconds(seconds).Format("yyyy-MM-ddTHH:mm:ssK");
  };
  return json::Object({{"ID", id},
                       {"Type", type},
                       {"VisibleDate", date(0)},
                       {"StartDate", date(start)},
                       {"EndDate", date(end)},
                       {"RemovalDate", date(removal)},
                       {"EntryLimitDate", date(end)}});
}

TEST(EventsListTest, EventsBeginEndAndGo) {
  // The list keeps this clock, so assigning `now` changes the time for its events too.
  const auto clock = std::make_shared<ClockAt>(100);
  json::Value broken = Event("broken", "blitz", 0, 1, 2);
  broken.Remove("EndDate");
  const logging::Capture log;
  EventsList events(
      json::Object({{"OngoingEvents", json::Array({Event("cup", "tournament", 50, 200, 300), broken,
                                                   Event("target", "bullseye", 50, 200, 300)})},
                    {"UpcomingEvents", json::Array({Event("kick", "free_kick", 110, 200, 300)})}}),
      clock);
  // The event without an end is logged and left out; the others are still read.
  ASSERT_EQ(events.Ongoing.size(), 2);
  EXPECT_TRUE(log.Contains("event broken: no member EndDate"));
  EXPECT_FALSE(events.ActiveFreeKickEvent());
  const auto kick = events.Upcoming.at(0);
  EXPECT_EQ(kick->TimeToStart(), 10);
  EXPECT_FALSE(kick->ShouldUpdate(false));

  clock->now = 110;
  // With `true`, the start isn't reported, but it isn't used up either: the next call with `false`
  // still reports it.
  EXPECT_FALSE(kick->ShouldUpdate(true));
  EXPECT_TRUE(kick->ShouldUpdate(false));
  EXPECT_FALSE(kick->ShouldUpdate(false));  // reported only once
  events.Rebuild();
  // The same object has moved over, so pointers to it stay useful.
  EXPECT_EQ(events.ActiveFreeKickEvent(), kick);
  EXPECT_TRUE(events.Upcoming.empty());

  clock->now = 250;  // ended, but not removed yet
  EXPECT_TRUE(events.Ongoing[0]->IsExpired());
  // A tournament expires at its end, 200, but a bullseye event only at its removal, 300. Its
  // countdown runs to the removal as well: 300 - 250 = 50.
  EXPECT_FALSE(events.ActiveBullseyeEvent()->IsExpired());
  EXPECT_EQ(events.ActiveBullseyeEvent()->CountdownTo(), 50);
  clock->now = 300;
  events.Rebuild();
  EXPECT_TRUE(events.Ongoing.empty());
}

TEST(EventsListTest, EventsHaveTypes) {
  const logging::Capture log;
  // Both spellings are in use, with and without underscores.
  EXPECT_EQ(EventItem::Decode("pop_a_barrel"), MetagameEventType::PopABarrel);
  EXPECT_EQ(EventItem::Decode("popabarrel"), MetagameEventType::PopABarrel);
  EXPECT_EQ(EventItem::Decode("undefined"), MetagameEventType::Undefined);
  EXPECT_TRUE(log.Lines().empty());
  // The result is the same as for "undefined", so only the log tells an unknown type from an
  // intended one. Capitals matter.
  EXPECT_EQ(EventItem::Decode("POP_A_BARREL"), MetagameEventType::Undefined);
  EXPECT_TRUE(log.Contains("Unsupported event type"));
}

}  // namespace
}  // namespace metagame
