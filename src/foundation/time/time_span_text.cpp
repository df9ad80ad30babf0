/*
 * Converts time spans to text and back, in the form [-][days.]hh:mm:ss[.fraction]. Both directions
 * handle the sign apart from the size and count in ticks, of which seven decimal digits make a
 * second. Parsing checks each part's range before it computes the sum, and returns nullopt for
 * anything malformed.
 */
#include "foundation/time/time_span_text.h"

#include "engine/core/text.h"

namespace foundation {

using core::TimeSpan;

constexpr int64_t kSecond = TimeSpan(std::chrono::seconds(1)).count();

std::string ToText(TimeSpan span) {
  // Unsigned, because the smallest span has no positive counterpart.
  const uint64_t ticks = span.count() < 0 ? -uint64_t(span.count()) : uint64_t(span.count());
  // One day, 3,661 seconds and a half give "1.01:01:01.5000000". Days and fraction are left out
  // when zero.
  const uint64_t seconds = ticks / kSecond, days = seconds / 86'400;
  char text[64];
  int size = std::snprintf(text, sizeof text, "%s", span.count() < 0 ? "-" : "");
  if (days > 0) size += std::snprintf(text + size, sizeof text - size, "%llu.", (unsigned long long)days);
  size += std::snprintf(text + size, sizeof text - size, "%02d:%02d:%02d", int(seconds / 3600 % 24),
                        int(seconds / 60 % 60), int(seconds % 60));
  if (ticks % kSecond) std::snprintf(text + size, sizeof text - size, ".%07d", int(ticks % kSecond));
  return text;
}

std::optional<TimeSpan> ParseTimeSpan(std::string_view text) {
  text = core::Trim(text);
  // The sign applies to the whole span, so it is taken off here and put back at the end:
  // "-1.02:30:00" means minus 26.5 hours.
  const bool isNegative = text.starts_with('-');
  if (isNegative) text.remove_prefix(1);
  const auto parts = core::Split(text, ':');
  if (parts.size() != 3) return {};

  // A dot in the first part separates days from hours; one in the last part starts the fraction.
  const size_t dot = parts[0].find('.');
  const auto days = dot == parts[0].npos ? 0 : core::ParseNumber<uint32_t>(parts[0].substr(0, dot));
  const auto hours = core::ParseNumber<uint32_t>(parts[0].substr(dot == parts[0].npos ? 0 : dot + 1));
  const auto minutes = core::ParseNumber<uint32_t>(parts[1]);
  const auto seconds = core::ParseNumber<uint32_t>(parts[2].substr(0, parts[2].find('.')));
  if (!days || !hours || !minutes || !seconds) return {};
  // The limit on days also prevents overflow: ten million days are 8.64e18 ticks, and int64_t
  // holds about 9.22e18.
  if (*days > 10'000'000 || *hours > 23 || *minutes > 59 || *seconds > 59) return {};

  int64_t fraction = 0;
  if (const size_t point = parts[2].find('.'); point != parts[2].npos) {
    std::string digits(parts[2].substr(point + 1));
    if (digits.empty() || digits.size() > 7) return {};
    // Pads to whole ticks: "5" becomes 5000000, half a second. Without padding it would count as 5
    // ticks.
    digits.resize(7, '0');
    const auto ticks = core::ParseNumber<uint32_t>(digits);
    if (!ticks) return {};
    fraction = *ticks;
  }
  const int64_t whole = ((int64_t(*days) * 24 + *hours) * 60 + *minutes) * 60 + *seconds;
  const TimeSpan span(whole * kSecond + fraction);
  return isNegative ? -span : span;
}

}  // namespace foundation
