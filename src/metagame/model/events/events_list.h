#pragma once

#include "configuration/remote_configuration.h"
#include "engine/core/date_time.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"

namespace foundation {
class IClock;
}

namespace metagame {

using configuration::MetagameEventType;

// A live event: upcoming, then running, then ended, at last removed from the screens.
class EventItem {
 public:
  using Clock = std::shared_ptr<const foundation::IClock>;

  EventItem(const json::Value& data, Clock clock);

  std::string Id;
  MetagameEventType Type = MetagameEventType::Undefined;
  core::DateTime VisibleDate, StartDate, EndDate, RemovalDate, EntryLimitDate;
  json::Value Metadata;

  // In seconds, never negative.
  int64_t TimeToStart() const { return TimeTo(StartDate); }
  int64_t TimeToEnd() const { return TimeTo(EndDate); }
  int64_t TimeToRemove() const { return TimeTo(RemovalDate); }
  int64_t CountdownTo() const;  // the time that screens count down

  bool Upcoming() const { return !IsPast(StartDate); }
  bool CanSubscribe() const { return !IsPast(EntryLimitDate); }
  bool Ended() const { return IsPast(EndDate); }
  bool Removed() const { return IsPast(RemovalDate); }
  bool IsExpired() const;

  // True once when the event has begun or expired, which makes the list of events out of date: the caller
  // must refresh it. Always false during a refresh.
  bool ShouldUpdate(bool isRefreshing);

  static MetagameEventType Decode(const std::string& type);  // Undefined for unknown ones

 private:
  int64_t TimeTo(core::DateTime date) const;
  bool IsPast(core::DateTime date) const;

  Clock _clock;
  bool _wasUpcoming = false, _isDirty = false;
};

// The current and upcoming events in the back end's order, with the data that each kind of event has of its
// own.
class EventsList {
 public:
  using Events = std::vector<std::shared_ptr<EventItem>>;

  EventsList() = default;
  EventsList(const json::Value& data, const EventItem::Clock& clock);  // skips invalid entries

  Events Ongoing, Upcoming;
  core::OrderedMap<MetagameEventType, json::Value> EventDataMap;

  // Each returns the first event of its kind, or null if there is none.
  std::shared_ptr<EventItem> ActiveBullseyeEvent() const;
  std::shared_ptr<EventItem> ActivePopABarrelEvent() const;
  std::shared_ptr<EventItem> ActiveFreeKickEvent() const;
  std::shared_ptr<EventItem> ActiveBossModeEvent() const;
  std::shared_ptr<EventItem> UpcomingTournamentEvent() const;

  void Rebuild();  // moves events that have begun to Ongoing and drops removed ones
};

}  // namespace metagame
