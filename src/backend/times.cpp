#include "backend/times.h"

#include "engine/core/text.h"

namespace backend {

constexpr int64_t kDay = 86400;

static std::optional<int64_t> Read(std::string_view text, int64_t now) {
  if (text.size() < 5 || text.front() != '<' || text.back() != '>') return std::nullopt;
  text = text.substr(1, text.size() - 2);
  if (text == "now") return now;
  if (text == "next day") return (now / kDay + 1) * kDay;
  const std::map<char, int64_t> units{{'s', 1}, {'m', 60}, {'h', 3600}, {'d', kDay}};
  const auto unit = units.find(text.back());
  const auto count = core::ParseNumber<int64_t>(text.substr(0, text.size() - 1));
  return unit != units.end() && count ? std::optional(now + *count * unit->second) : std::nullopt;
}

bool IsTime(std::string_view text) { return Read(text, 0).has_value(); }

static bool HasTimes(const json::Value& document) {
  const auto hasMember = [](const json::Member& member) { return HasTimes(member.value); };
  if (document.IsObject()) return std::ranges::any_of(document.Members(), hasMember);
  if (document.IsArray()) return std::ranges::any_of(document.Items(), HasTimes);
  return document.IsText() && document.Text().starts_with('<');
}

json::Value WithTimes(const json::Value& document, const Clock& clock) {
  if (!HasTimes(document)) return document;
  if (document.IsText()) {
    const auto time = Read(document.Text(), clock.Now());
    return time ? json::Value(Clock::ToText(*time)) : document;
  }
  if (document.IsArray()) {
    json::Value list = json::Array();
    for (const json::Value& item : document.Items()) list.Add(WithTimes(item, clock));
    return list;
  }
  json::Value object = json::Object();
  for (const auto& [key, value] : document.Members()) object.Set(key, WithTimes(value, clock));
  return object;
}

}  // namespace backend
