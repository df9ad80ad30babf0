#pragma once

#include "engine/core/event.h"

namespace core {

enum class LogType : uint8_t { Error, Assert, Warning, Log, Exception };

// What the engine itself reports, errors that left a callback above all. It goes to the log and to listeners,
// such as crash reports.
class EngineLog {
 public:
  using Listener = std::function<void(std::string_view message, std::string_view stackTrace, LogType type)>;

  // From any thread, and on that thread.
  static void Write(LogType type, std::string_view message, std::string_view stackTrace = {}) noexcept;
  [[nodiscard]] static Connection Listen(Listener listener);
};

}  // namespace core
