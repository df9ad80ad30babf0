/*
 * Turns the back end's event data into EventItem objects and tells their phase by the clock.
 * EventsList reads both lists, each entry through the Event struct, which supplies defaults for
 * optional fields. Phases are computed from the dates at each call, so an event can begin while it
 * still sits in Upcoming; ShouldUpdate reports that, and Rebuild moves the event.
 */
#include "metagame/model/events/events_list.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "foundation/time/clock.h"

namespace metagame {
namespace {

struct Event {
  std::string id, type = "undefined";
  core::DateTime visible, start, end, removal, entryLimit;
  json::Value metadata;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;

FIELDS(metagame::Event, {"ID", &R::id, Optional}, {"Type", &R::type, Optional}, {"VisibleDate", &R::visible},
       {"StartDate", &R::start}, {"EndDate", &R::end}, {"RemovalDate", &R::removal},
       {"EntryLimitDate", &R::entryLimit}, {"Metadata", &R::metadata, Optional})

namespace metagame {

EventItem::EventItem(const json::Value& data, Clock clock) : _clock(std::move(clock)) {
  auto event = json::Read<Event>(data, json::Complete, "event " + json::ToText(data["ID"]));
  Id = std::move(event.id);
  Type = Decode(event.type);
  VisibleDate = event.visible;
  StartDate = event.start;
  EndDate = event.end;
  RemovalDate = event.removal;
  EntryLimitDate = event.entryLimit;
  Metadata = std::move(event.metadata);
  // Needs StartDate, so it comes after the dates. An event that had begun before it was read
  // starts with false here, and ShouldUpdate won't report its beginning.
  _wasUpcoming = Upcoming();
}

int64_t EventItem::TimeTo(core::DateTime date) const {
  // A date 5 seconds ago gives 0, not -5.
  return std::max<int64_t>(0, date.ToUtc().UnixSeconds() - _clock->Now());
}
// A date is past from its own second on, which is also when TimeTo reaches 0.
bool EventItem::IsPast(core::DateTime date) const { return _clock->Now() >= date.ToUtc().UnixSeconds(); }

// The results of a bullseye event stay open until it is removed.
int64_t EventItem::CountdownTo() const {
  return Type == MetagameEventType::Bullseye ? TimeToRemove() : TimeToEnd();
}

// The condition is the whole of "Upcoming() || CountdownTo() > 0". While it holds, only
// RemovalDate can make the event expired; after that it is expired in any case.
bool EventItem::IsExpired() const { return Upcoming() || CountdownTo() > 0 ? Removed() : true; }

bool EventItem::ShouldUpdate(bool isRefreshing) {
  const bool hasBegun = _wasUpcoming && !Upcoming();
  // _isDirty is never reset, so an item answers true at most once. A call during a refresh returns
  // before it changes any state, which leaves the news for a later call.
  if (isRefreshing || _isDirty || !(IsExpired() || hasBegun)) return false;
  _wasUpcoming = Upcoming();
  _isDirty = true;
  return true;
}

MetagameEventType EventItem::Decode(const std::string& type) {
  using enum MetagameEventType;
  if (type == "pop_a_barrel") return PopABarrel;
  if (type == "free_kick") return FreeKick;
  if (type == "boss_mode") return BossMode;
  const core::EnumTable& types = TableOf(Undefined);
  auto value = types.ParseIgnoringCase(type);
  // Text that is no known name may still be a number, but it counts only if an enumerator has that
  // value.
  if (!value) value = core::ParseNumber<int64_t>(type);
  if (value && !types.Name(*value).empty()) return static_cast<MetagameEventType>(*value);
  logging::Error("Multiple Events: Unsupported event type {0}", {type});
  return Undefined;
}

namespace {

EventsList::Events Read(const json::Value& list, const EventItem::Clock& clock) {
  EventsList::Events events;
  if (list.IsNull()) return events;
  // The try is inside the loop, so an invalid entry costs only itself and the rest keep their
  // order.
  for (const json::Value& event : list.Items()) try {
      events.push_back(std::make_shared<EventItem>(event, clock));
    } catch (const core::Error& error) {
      logging::Error(error, "An event is left out");
    }
  return events;
}

std::shared_ptr<EventItem> First(const EventsList::Events& events, MetagameEventType type) {
  const auto event = std::ranges::find(events, type, [](const auto& event) { return event->Type; });
  return event == events.end() ? nullptr : *event;
}

}  // namespace

EventsList::EventsList(const json::Value& data, const EventItem::Clock& clock)
    : Ongoing(Read(data["OngoingEvents"], clock)), Upcoming(Read(data["UpcomingEvents"], clock)) {}

std::shared_ptr<EventItem> EventsList::ActiveBullseyeEvent() const {
  return First(Ongoing, MetagameEventType::Bullseye);
}
std::shared_ptr<EventItem> EventsList::ActivePopABarrelEvent() const {
  return First(Ongoing, MetagameEventType::PopABarrel);
}
std::shared_ptr<EventItem> EventsList::ActiveFreeKickEvent() const {
  return First(Ongoing, MetagameEventType::FreeKick);
}
std::shared_ptr<EventItem> EventsList::ActiveBossModeEvent() const {
  return First(Ongoing, MetagameEventType::BossMode);
}
std::shared_ptr<EventItem> EventsList::UpcomingTournamentEvent() const {
  return First(Upcoming, MetagameEventType::Tournament);
}

void EventsList::Rebuild() {
  std::erase_if(Ongoing, [](const auto& event) { return event->Removed(); });
  // The events still upcoming move to the front and begun is the tail with the others; a stable
  // partition keeps the order within both. The tail must be copied to Ongoing before the erase,
  // because begun refers to elements of Upcoming.
  const auto begun =
      std::ranges::stable_partition(Upcoming, [](const auto& event) { return event->Upcoming(); });
  Ongoing.insert(Ongoing.end(), begun.begin(), begun.end());
  Upcoming.erase(begun.begin(), begun.end());
}

}  // namespace metagame
