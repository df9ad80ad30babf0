/*
 * Turns date and duration texts into time values and connects durations to JSON. The date parsers
 * try their formats and throw core::Format when none fits; the variants with a default or in
 * seconds are built on them. Durations are cut into units from left to right, and one helper
 * rejects bad numbers and leftovers alike. The JSON functions reuse that parser and write a form
 * that it accepts.
 */
#include "foundation/time/date_extensions.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace foundation {
namespace {

// Builds the exception but leaves the throw to the caller, so the compiler sees that the parsers
// end there.
core::Format NoDate(std::string_view text) {
  return core::Format("\"" + std::string(text) + "\" is no date");
}

// Both public variants share this blank check and pass in their parser. A text that isn't blank
// but can't be parsed still throws.
int64_t SecondsSinceString(std::string_view date, core::DateTime (*parse)(std::string_view)) {
  if (!core::IsBlank(date)) return parse(date).UnixSeconds();
  logging::Error("Trying to get SecondsSinceStringDate by passing a null or white space string");
  return 0;
}

}  // namespace

core::DateTime ParseStringDate(std::string_view date) {
  for (const std::string_view format : {"yyyy-MM-ddTHH:mm:ssK", "yyyy-MM-ddTHH:mm:ss.ffffffK"})
    if (const auto time = core::DateTime::ParseExact(date, format)) return time->ToUtc();
  throw NoDate(date);
}

core::DateTime ParseStringDateWithDefault(std::string_view date, core::DateTime fallback) {
  try {
    return ParseStringDate(date);
  } catch (const core::Format&) {
    return fallback;
  }
}

core::DateTime ParseStringDateWithMillis(std::string_view date) {
  if (const auto time = core::DateTime::Parse(date)) return time->ToUtc();
  throw NoDate(date);
}

int64_t SecondsSinceStringDate(std::string_view date) { return SecondsSinceString(date, ParseStringDate); }
int64_t SecondsSinceStringDateWithMillis(std::string_view date) {
  return SecondsSinceString(date, ParseStringDateWithMillis);
}

core::TimeSpan ParseStringGoDuration(std::string_view duration) {
  const auto number = [&](std::string_view digits) {
    const auto value = core::ParseNumber<int32_t>(digits);
    if (!value) throw core::Format("\"" + std::string(duration) + "\" is no duration");
    return *value;
  };
  // Must come before the single units, or the "m" of "500ms" would be taken for minutes. The whole
  // text before "ms" must be one number, so "1s500ms" throws.
  if (const size_t end = duration.find("ms"); end != duration.npos)
    return std::chrono::milliseconds(number(duration.substr(0, end)));

  std::string_view rest = duration;
  // Takes the number before a unit off `rest`. Empty if the unit is missing.
  const auto take = [&](char unit) {
    const size_t end = rest.find(unit);
    if (end == rest.npos) return std::string_view();
    const std::string_view part = rest.substr(0, end);
    rest.remove_prefix(end + 1);
    // A unit without a number, as in "h", yields "?", which number() rejects. An empty result
    // would look like a missing unit and be skipped.
    return part.empty() ? std::string_view("?") : part;
  };
  core::TimeSpan span{};
  // Units must appear in this order. In "30m1h", the part before the "h" is "30m1", which is no
  // number.
  if (const auto hours = take('h'); !hours.empty()) span += std::chrono::hours(number(hours));
  if (const auto minutes = take('m'); !minutes.empty()) span += std::chrono::minutes(number(minutes));
  if (const auto seconds = take('s'); !seconds.empty()) {
    const size_t point = seconds.find('.');
    span += std::chrono::seconds(number(seconds.substr(0, point)));
    if (point != seconds.npos) {
      // Keeps three decimals and pads shorter ones, because the digits are read as milliseconds:
      // "2.5s" gives "5", then "500", so 2 s + 500 ms. Further digits are cut off.
      std::string decimals(seconds.substr(point + 1, 3));
      decimals.resize(3, '0');
      span += std::chrono::milliseconds(number(decimals));
    }
  }
  // Parsing "?" fails on purpose, to throw the same error as a bad number.
  if (!rest.empty()) number("?");  // no unit, or an unknown one
  return span;
}

static void ReadDuration(const json::Place& place, const json::Value& value, core::TimeSpan& span) {
  try {
    // Assigned after parsing has succeeded, so a bad text leaves the field as it was.
    span = ParseStringGoDuration(value.Text());
  } catch (const core::Error& error) {
    place.Fail<core::Format>(error.what());
  }
}

// Writes the whole span in milliseconds, so 1h30m becomes "5400000ms". Anything below a
// millisecond is dropped.
static json::Value WriteDuration(const core::TimeSpan& span) {
  return std::to_string(span / std::chrono::milliseconds(1)) + "ms";
}

}  // namespace foundation

JSON_TYPE(core::TimeSpan, foundation::ReadDuration, foundation::WriteDuration)
