#pragma once

#include "engine/core/event.h"

namespace core {

enum class LogType : uint8_t { Error, Assert, Warning, Log, Exception };

// Reports by the engine itself, above all errors that escaped from a callback. They go to the log and to
// listeners, such as crash reports.
class EngineLog {
 public:
  using Listener = std::function<void(std::string_view message, std::string_view stackTrace, LogType type)>;

  // Callable from any thread. Listeners are called on the same one.
  static void Write(LogType type, std::string_view message, std::string_view stackTrace = {}) noexcept;
  [[nodiscard]] static Connection Listen(Listener listener);
};

}  // namespace core
