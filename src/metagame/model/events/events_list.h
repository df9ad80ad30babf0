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

  // Seconds, not below 0.
  int64_t TimeToStart() const { return TimeTo(StartDate); }
  int64_t TimeToEnd() const { return TimeTo(EndDate); }
  int64_t TimeToRemove() const { return TimeTo(RemovalDate); }
  int64_t CountdownTo() const;  // what screens count down

  bool Upcoming() const { return !IsPast(StartDate); }
  bool CanSubscribe() const { return !IsPast(EntryLimitDate); }
  bool Ended() const { return IsPast(EndDate); }
  bool Removed() const { return IsPast(RemovalDate); }
  bool IsExpired() const;

  // True once, when the event has begun or expired: the list of events is out of date then. Whoever gets it
  // refreshes the list. Nothing happens while it is being refreshed anyway.
  bool ShouldUpdate(bool isRefreshing);

  static MetagameEventType Decode(const std::string& type);  // Undefined for unknown ones

 private:
  int64_t TimeTo(core::DateTime date) const;
  bool IsPast(core::DateTime date) const;

  Clock _clock;
  bool _wasUpcoming = false, _isDirty = false;
};

// The events that run or will, in the back end's order, with what each kind of event says of its own.
class EventsList {
 public:
  using Events = std::vector<std::shared_ptr<EventItem>>;

  EventsList() = default;
  EventsList(const json::Value& data, const EventItem::Clock& clock);  // leaves wrong entries out

  Events Ongoing, Upcoming;
  core::OrderedMap<MetagameEventType, json::Value> EventDataMap;

  // The first one of its kind; null: none.
  std::shared_ptr<EventItem> ActiveBullseyeEvent() const;
  std::shared_ptr<EventItem> ActivePopABarrelEvent() const;
  std::shared_ptr<EventItem> ActiveFreeKickEvent() const;
  std::shared_ptr<EventItem> ActiveBossModeEvent() const;
  std::shared_ptr<EventItem> UpcomingTournamentEvent() const;

  void Rebuild();  // what has begun since is ongoing, what is removed goes
};

}  // namespace metagame
