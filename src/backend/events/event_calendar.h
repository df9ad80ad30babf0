#pragma once

#include "backend/services.h"

namespace backend {

// The timed events never run out: each kind fills one cycle after the other since Monday 2025-01-06. A rule
// in content/metagame/event_calendar.json says how:
//
//   {"free_kick": {"days": 7,          // length of a cycle; a change applies from the next one on
//                  "openHour": 120,    // hour of the cycle when the event begins; 0 when left out
//                  "entryHours": 166,  // hour of the cycle when entry ends; its end when left out;
//                                      // a change holds for the running cycle, too
//                  "isListed": false,  // not among the events that clients list
//                  "metadata": {}}}    // what else the list says of the event
//
// and whatever else the kind's own handler reads.
struct CalendarEvent {
  std::string id;                              // "free_kick-103"
  int64_t number = 0;                          // 103
  int64_t start = 0, end = 0, entryLimit = 0;  // Unix seconds
  json::Value rule;

  const json::Value& PickByTurn(const json::Value& list) const;  // the item whose turn it is in this event
};

// Returns the event of this type in the current cycle, or `cyclesAhead` cycles later. It may not have begun
// yet.
CalendarEvent FindEvent(const Services& services, const std::string& type, int64_t cyclesAhead = 0);

// True if the player can use these tokens now, by the rules of their game. Where it is false, games show other
// prizes in place of the tokens.
bool CanUseTokens(const std::string& kind, Player& player, const Services& services);
// True if operators have switched the event on and games list it. Not for the academy, cups and the tower:
// games show these even if they aren't listed.
bool IsEventOn(const Services& services, const std::string& type);
// Whether an event is on and lets the player in, no matter whether it runs: menus stay open when it ends.
bool IsEventOpen(const Services& services, Player& player, const std::string& type);

void StoreCycleLengths(Services& services);  // stores new lengths of cycles; call once new rules are in use

json::Value VisibleEvents(const Services& services);  // the running and the next event of each kind

}  // namespace backend
