#pragma once

#include "engine/core/date_time.h"

namespace foundation {

// Spans of time as they are stored: "01:00:00", "-1.02:30:00.5000000".
std::string ToText(core::TimeSpan span);
std::optional<core::TimeSpan> ParseTimeSpan(std::string_view text);

}  // namespace foundation
