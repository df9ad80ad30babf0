#pragma once

#include "engine/core/date_time.h"
#include "foundation/platform_constants.h"

namespace foundation {

inline std::string ToISO8601String(core::DateTime date) {
  return date.ToUtc().Format(PlatformConstants::ISODateFormat);
}
// Unix milliseconds.
inline int64_t ToTimestamp(core::DateTime date) { return date.ToUtc().UnixMilliseconds(); }

}  // namespace foundation
