#pragma once

#include "engine/core/log.h"

namespace platform {

// What popups, rules and journeys have to say of their failures. Operators decide whether anybody hears it.
struct ToolLog {
  static inline std::atomic<bool> IsEnabled = true;

  static void Warning(std::string_view text, logging::Values values = {}) noexcept {
    if (IsEnabled) logging::Warning(text, values);
  }
  static void Error(std::string_view text, logging::Values values = {}) noexcept {
    if (IsEnabled) logging::Error(text, values);
  }
};

}  // namespace platform
