#pragma once

#include "engine/core/event.h"
#include "engine/core/log.h"

namespace logging {

// Calls `listener` with every finished line, in addition to the sink, on the thread that logs it. A listener
// mustn't log anything itself.
[[nodiscard]] core::Connection Listen(std::function<void(Level, std::string_view line)> listener);

}  // namespace logging
