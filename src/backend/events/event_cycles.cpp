#include "backend/events/event_cycles.h"

#include "backend/events/calendar_start.h"
#include "engine/core/fields.h"
#include "engine/core/files.h"
#include "engine/core/saved_file.h"

FIELDS(backend::EventCycles, {"number", &R::number}, {"start", &R::start}, {"days", &R::days})

namespace backend {

EventHistory::EventHistory(std::filesystem::path file) : _file(std::move(file)) {
  core::ReadSavedFile(_file, [this](const json::Value& kept) {
    auto cycles = json::Read<decltype(_cycles)>(kept);
    for (const auto& [type, all] : cycles)
      if (all.empty() || std::ranges::any_of(all, [](const EventCycles& some) { return some.days < 1; }))
        throw core::Format(type + " has no cycles");
    _cycles = std::move(cycles);
  });
}

std::vector<EventCycles> EventHistory::Of(const std::string& type, int64_t days, int64_t now) const {
  const auto known = _cycles.find(type);
  if (known == _cycles.end()) return {{.start = kFirstMonday, .days = days}};
  std::vector<EventCycles> all = known->second;
  if (all.back().days == days) return all;
  while (all.size() > 1 && all.back().start > now) all.pop_back();  // drops lengths that were never used
  const EventCycles last = all.back();
  const int64_t next = last.NumberAt(now) + 1;
  if (last.days != days) all.push_back({next, last.StartOf(next), days});
  return all;
}

void EventHistory::Keep(const std::map<std::string, int64_t>& daysOfTypes, int64_t now) {
  bool isNew = false;
  for (const auto& [type, days] : daysOfTypes) {
    const auto known = _cycles.find(type);
    if (known != _cycles.end() && known->second.back().days == days) continue;
    _cycles[type] = Of(type, days, now);
    isNew = true;
  }
  if (isNew) core::ReplaceFile(_file, json::Write(json::From(_cycles), 2));
}

}  // namespace backend
