#pragma once

#include "engine/core/event.h"
#include "engine/core/log.h"

namespace logging {

// Hears every finished line, wherever else it goes: from any thread, and on that thread. A listener logs nothing itself.
[[nodiscard]] core::Connection Listen(std::function<void(Level, std::string_view line)> listener);

}  // namespace logging
