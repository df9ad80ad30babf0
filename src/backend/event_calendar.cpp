#include "backend/event_calendar.h"

#include "engine/core/fields.h"

namespace backend {
namespace {

constexpr int64_t kFirstMonday = 1'736'121'600, kHour = 3600;

struct Rule {
  int64_t days = 0, openHour = 0, entryHours = 0;
  bool isListed = true;
  json::Value metadata = json::Object();
};

}  // namespace
}  // namespace backend

FIELDS(backend::Rule, {"days", &R::days}, {"openHour", &R::openHour, json::Optional},
       {"entryHours", &R::entryHours, json::Optional}, {"isListed", &R::isListed, json::Optional},
       {"metadata", &R::metadata, json::Optional})

namespace backend {

static Rule ReadRule(const json::Value& calendar, const std::string& type) {
  const auto rule = json::Read<Rule>(calendar[type], json::Complete, "event_calendar/" + type);
  if (rule.days < 1) throw core::Format("event_calendar/" + type + ": a cycle has at least one day");
  return rule;
}

const json::Value& CalendarEvent::ItsTurn(const json::Value& list) const {
  const std::span<const json::Value> items = list.Items();
  if (items.empty()) throw core::Format("there is nothing for " + id);
  return items[size_t(number) % items.size()];
}

CalendarEvent FindEvent(const Services& services, const std::string& type, int64_t cyclesAhead) {
  const json::Value calendar = services.documents.Content("event_calendar");
  const Rule rule = ReadRule(calendar, type);
  const int64_t cycle = rule.days * 24 * kHour;
  CalendarEvent event;
  event.number = (services.clock.Now() - kFirstMonday) / cycle + cyclesAhead;
  event.id = type + "-" + std::to_string(event.number);
  const int64_t begin = kFirstMonday + event.number * cycle;
  event.start = begin + rule.openHour * kHour;
  event.end = begin + cycle;
  event.entryLimit = rule.entryHours > 0 ? begin + rule.entryHours * kHour : event.end;
  event.rule = calendar[type];
  return event;
}

json::Value VisibleEvents(const Services& services) {
  const json::Value calendar = services.documents.Content("event_calendar");
  const auto list = [&](bool hasBegun) {
    json::Value events = json::Array();
    for (const json::Member& kind : calendar.Members()) {
      const Rule rule = ReadRule(calendar, kind.key);
      if (!rule.isListed) continue;
      CalendarEvent event = FindEvent(services, kind.key);
      const bool runs = event.start <= services.clock.Now();
      if (hasBegun && !runs) continue;
      if (!hasBegun && runs) event = FindEvent(services, kind.key, 1);
      const int64_t cycle = rule.days * 24 * kHour;
      events.Add(json::Object({{"ID", event.id},
                               {"Type", kind.key},
                               {"VisibleDate", Clock::ToText(event.start - cycle)},
                               {"StartDate", Clock::ToText(event.start)},
                               {"EndDate", Clock::ToText(event.end)},
                               {"RemovalDate", Clock::ToText(event.end)},
                               {"EntryLimitDate", Clock::ToText(event.entryLimit)},
                               {"Metadata", rule.metadata}}));
    }
    return events;
  };
  return json::Object({{"OngoingEvents", list(true)}, {"UpcomingEvents", list(false)}});
}

}  // namespace backend
