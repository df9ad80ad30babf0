#pragma once

#include "engine/core/engine_log.h"
#include "engine/core/format.h"

namespace foundation {

// Writes into the engine's log. Messages name their values: "{user} bought {count}"; the names only help the
// reader, values fill the holes in order. Each line ends with the logger's own fields, of which it has none
// yet.
class EngineLogger {
 public:
  using Values = std::initializer_list<core::Token>;

  void LogDebug(std::string_view message, Values values = {}) const {
    Write(core::LogType::Log, message, values);
  }
  void LogInfo(std::string_view message, Values values = {}) const {
    Write(core::LogType::Log, message, values);
  }
  void LogWarning(std::string_view message, Values values = {}) const {
    Write(core::LogType::Warning, message, values);
  }
  void LogError(std::string_view message, Values values = {}) const {
    Write(core::LogType::Error, message, values);
  }
  void LogError(std::string_view message, const std::exception& exception, Values values = {}) const;

  static std::string Format(std::string_view message, Values values);
  static std::string Sanitize(std::string_view text);  // "{0} bought {1}"

 private:
  static void Write(core::LogType type, std::string_view message, Values values);
};

}  // namespace foundation
