#pragma once

#include "backend/services.h"

namespace backend {

// The timed events never run out: each kind fills one cycle after the other since Monday 2025-01-06. A rule
// in content/metagame/event_calendar.json says how:
//
//   {"free_kick": {"days": 7,          // of a cycle; a change holds from the next one on
//                  "openHour": 120,    // of the cycle, when it begins; 0 when left out
//                  "entryHours": 166,  // until nobody may join any more, in the running one, too; the whole cycle when
//                                      // left out
//                  "isListed": false,  // not among the events that clients list
//                  "metadata": {}}}    // what the list says of it besides
//
// and whatever else the kind's own handler reads.
struct CalendarEvent {
  std::string id;                              // "free_kick-103"
  int64_t number = 0;                          // 103
  int64_t start = 0, end = 0, entryLimit = 0;  // Unix seconds
  json::Value rule;

  const json::Value& ItsTurn(const json::Value& list) const;  // of things that take turns
};

// The event of its kind that runs now or, where it begins later in its cycle, soon; or the one so many cycles later.
CalendarEvent FindEvent(const Services& services, const std::string& type, int64_t cyclesAhead = 0);

void KeepCalendar(Services& services);  // once its rules have been taken over

json::Value VisibleEvents(const Services& services);  // all kinds' running and next ones

}  // namespace backend
