/*
 * Sends log messages to the engine's log by two routes. A LoggerInstance adds its enricher's
 * properties and heeds only the engine's own level, while the static Logger functions first check
 * EnabledLogLevel and add no context.
 */
#include "platform/modules/logger.h"

namespace platform {

void LoggerInstance::Write(LogLevel level, const std::exception* exception, std::string_view message,
                           logging::Values objects) const {
  // A null exception means that the message has none. The enricher is lent for this call as a raw
  // pointer; the instance keeps it alive.
  if (logging::IsEnabled(level))
    logging::Write(level, message, {objects.begin(), objects.size()}, exception, _enricher.get());
}

void LoggerInstance::LogWarning(std::string_view message, logging::Values objects) const {
  Write(LogLevel::Warning, nullptr, message, objects);
}

void LoggerInstance::LogError(std::string_view message, logging::Values objects) const {
  Write(LogLevel::Error, nullptr, message, objects);
}

void LoggerInstance::LogError(const std::exception& exception, std::string_view message,
                              logging::Values objects) const {
  Write(LogLevel::Error, &exception, message, objects);
}

void Logger::LogError(std::string_view message, logging::Values objects) {
  // With EnabledLogLevel at Fatal, this drops the message while LogFatal still passes its own on.
  if (ShouldLog(LogLevel::Error)) logging::Error(message, objects);
}

void Logger::LogError(const std::exception& exception, std::string_view message, logging::Values objects) {
  if (ShouldLog(LogLevel::Error)) logging::Error(exception, message, objects);
}

void Logger::LogFatal(std::string_view message, logging::Values objects) {
  if (ShouldLog(LogLevel::Fatal)) logging::Fatal(message, objects);
}

}  // namespace platform
