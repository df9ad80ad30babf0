#pragma once

#include "engine/core/date_time.h"
#include "engine/core/numbers.h"
#include "foundation/device/platform_constants.h"

namespace foundation {

inline std::string ToISO8601String(core::DateTime date) {
  return date.ToUtc().Format(PlatformConstants::ISODateFormat);
}
// Unix milliseconds.
inline int64_t ToTimestamp(core::DateTime date) { return date.ToUtc().UnixMilliseconds(); }

inline int32_t ToMilliseconds(float seconds) { return core::CeilToInt32(seconds * 1000); }  // rounds up

// Parses the back end's dates: "2024-03-05T10:00:00Z", also with six decimals. For any other text, throws
// core::Format or returns the fallback.
core::DateTime ParseStringDate(std::string_view date);
core::DateTime ParseStringDateWithDefault(std::string_view date, core::DateTime fallback);
// Parses a date in any common form, with any number of decimals. Without a zone it counts as UTC.
core::DateTime ParseStringDateWithMillis(std::string_view date);

// Unix seconds; 0 for a blank text, which is logged.
int64_t SecondsSinceStringDate(std::string_view date);
int64_t SecondsSinceStringDateWithMillis(std::string_view date);

// The back end's durations: "1h30m0s", "2.5s" or "500ms". Records may have them as core::TimeSpan fields.
core::TimeSpan ParseStringGoDuration(std::string_view duration);

}  // namespace foundation
