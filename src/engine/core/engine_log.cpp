#include "engine/core/engine_log.h"

#include "engine/core/listeners.h"
#include "engine/core/log.h"

namespace core {

namespace {

using List = Listeners<std::string_view, std::string_view, LogType>;
List& LogListeners() {
  static auto* listeners = new List;
  return *listeners;
}

void WriteToLog(LogType type, std::string_view message) noexcept {
  switch (type) {
    case LogType::Log: return logging::Information("{message}", {message});
    case LogType::Warning: return logging::Warning("{message}", {message});
    default: return logging::Error("{message}", {message});
  }
}

}  // namespace

void EngineLog::Write(LogType type, std::string_view message, std::string_view stackTrace) noexcept try {
  WriteToLog(type, message);
  LogListeners().Call(message, stackTrace, type);
} catch (const std::exception& error) {
  logging::Error(error, "A listener of the engine's log failed");
}

Connection EngineLog::Listen(Listener listener) { return LogListeners().Add(std::move(listener)); }

}  // namespace core
