#pragma once

#include "engine/core/date_time.h"

namespace foundation {

inline std::string ToISO8601String(core::DateTime date) {
  return date.ToUtc().Format("yyyy-MM-ddTHH:mm:ssZ");
}
inline int64_t ToTimestamp(core::DateTime date) {
  return date.ToUtc().UnixMilliseconds();
}  // Unix milliseconds

}  // namespace foundation
