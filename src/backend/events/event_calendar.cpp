#include "backend/events/event_calendar.h"

#include "backend/events/tournaments.h"
#include "backend/wallet.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "metagame/model/events/events_list.h"
#include "metagame/model/events/token_events.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {
namespace {

constexpr int64_t kHour = 3600;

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

// The length of cycles always comes from the newest calendar, not the client's, so that all count them alike.
static Rule ReadRule(const Services& services, const json::Value& calendar, const std::string& type) {
  if (!calendar.Contains(type)) throw core::Format("event_calendar/" + type + ": there is no such event");
  auto rule = json::Read<Rule>(calendar[type], json::Complete, "event_calendar/" + type);
  if (const json::Value newest = services.documents.Newest("event_calendar")[type]; newest.Contains("days"))
    rule.days = newest["days"].Int();
  if (rule.days < 1) throw core::Format("event_calendar/" + type + ": a cycle has at least one day");
  return rule;
}

const json::Value& CalendarEvent::PickByTurn(const json::Value& list) const {
  const std::span<const json::Value> items = list.Items();
  if (items.empty()) throw core::Format("there is nothing for " + id);
  return items[size_t(number) % items.size()];
}

CalendarEvent FindEvent(const Services& services, const std::string& type, int64_t cyclesAhead) {
  const json::Value calendar = services.documents.Content("event_calendar");
  const Rule rule = ReadRule(services, calendar, type);
  const int64_t now = services.clock.Now();
  const std::vector<EventCycles> history = services.events.Of(type, rule.days, now);
  // Returns the last part of the history that begins at this value or before.
  const auto last = [&](int64_t value, int64_t EventCycles::*begin) -> const EventCycles& {
    const auto later = std::ranges::upper_bound(history, value, {}, begin);
    return later == history.begin() ? *later : *std::prev(later);
  };
  CalendarEvent event;
  event.number = last(now, &EventCycles::start).NumberAt(now) + cyclesAhead;
  event.id = type + "-" + std::to_string(event.number);
  const EventCycles& cycles = last(event.number, &EventCycles::number);
  const int64_t begin = cycles.StartOf(event.number);
  event.start = begin + rule.openHour * kHour;
  event.end = begin + cycles.Seconds();
  event.entryLimit = rule.entryHours > 0 ? std::min(begin + rule.entryHours * kHour, event.end) : event.end;
  event.rule = calendar[type];
  return event;
}

static bool IsListed(const Services& services, const std::string& type) {
  return services.documents.Content("event_calendar")[type]["isListed"] != json::Value(false);
}

bool IsEventOn(const Services& services, const std::string& type) {
  return services.documents.Settings().EventTypeIsEnabled(metagame::EventItem::Decode(type)) &&
         IsListed(services, type);
}

bool CanUseTokens(const std::string& kind, Player& player, const Services& services) {
  const configuration::RemoteConfiguration& settings = services.documents.Settings();
  if (kind == "season_token")
    return settings.SeasonTokensEnabled && settings.TicketsRefactorConfiguration.TokensEnable;
  const auto hasReached = [&](std::string_view tour) { return Wallet(player).HasReached(tour, services); };
  if (!metagame::MayEnterEvent(kind, settings, hasReached)) return false;
  const bool isAcademy = kind == "gacha_academy";
  const CalendarEvent event = FindEvent(services, isAcademy ? "gacha" : kind);
  // Games load the academy in any case, but other events only if they are listed.
  return event.start <= services.clock.Now() && (isAcademy || IsListed(services, kind));
}

// The game shows events once the player has reached the first tour with tournaments or with the bullseye.
bool IsEventOpen(const Services& services, Player& player, const std::string& type) {
  const metagame::MetagameEventsConfig& first = *services.documents.Configs().EventsConfig;
  const Wallet wallet(player);
  return (wallet.HasReached(first.MinTournamentTourId, services) ||
          wallet.HasReached(first.MinBullseyeTourId, services)) &&
         IsEventOn(services, type);
}

void StoreCycleLengths(Services& services) {
  const json::Value calendar = services.documents.Content("event_calendar");
  std::map<std::string, int64_t> days;
  for (const json::Member& kind : calendar.Members())
    days[kind.key] = ReadRule(services, calendar, kind.key).days;
  services.events.Keep(days, services.clock.Now());
}

json::Value VisibleEvents(const Services& services) {
  const json::Value calendar = services.documents.Content("event_calendar");
  const auto list = [&](bool hasBegun) {
    json::Value events = json::Array();
    for (const json::Member& kind : calendar.Members()) {
      const Rule rule = ReadRule(services, calendar, kind.key);
      if (!rule.isListed) continue;
      CalendarEvent event = FindEvent(services, kind.key);
      const bool runs = event.start <= services.clock.Now();
      if (hasBegun && !runs) continue;
      if (!hasBegun && runs) event = FindEvent(services, kind.key, 1);
      const int64_t cycle = rule.days * 24 * kHour;
      events.Add(json::Object(
          {{"ID", event.id},
           {"Type", kind.key},
           {"VisibleDate", Clock::ToText(event.start - cycle)},
           {"StartDate", Clock::ToText(event.start)},
           {"EndDate", Clock::ToText(event.end)},
           {"RemovalDate", Clock::ToText(event.end)},
           {"EntryLimitDate", Clock::ToText(event.entryLimit)},
           {"Metadata", kind.key == "tournament" ? Tournaments::Metadata(services, event) : rule.metadata}}));
    }
    return events;
  };
  return json::Object({{"OngoingEvents", list(true)}, {"UpcomingEvents", list(false)}});
}

}  // namespace backend
