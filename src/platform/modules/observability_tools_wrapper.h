/*
 * Gives game code a narrow set of reporting calls and forwards them to FirebaseWrapper, which
 * queues them until the SDK is ready. Initialize has to come before InitializeLibs, because the
 * handlers are connected only while no start is under way or done. Log, LogEvent and the exception
 * calls do nothing when EnableLogs is off; player and session properties are passed on regardless.
 */
#pragma once

#include "platform/modules/firebase_wrapper.h"

namespace platform {

// The one door to crash reporting. Every call returns at once.
struct ObservabilityToolsWrapper {
  using Properties = FirebaseWrapper::Properties;

  static void Initialize() { FirebaseWrapper::InitializeHandlers(); }
  static core::Task<> InitializeLibs() { return FirebaseWrapper::InitializeFirebase(); }

  static void Log(std::string message) { FirebaseWrapper::Log(std::move(message)); }
  static void LogError(std::string message, const Properties&) { FirebaseWrapper::Log(std::move(message)); }
  static void LogEvent(std::string eventName) { FirebaseWrapper::LogEvent(std::move(eventName)); }
  static void RecordException(const std::exception& exception, const Properties& properties = {}) {
    FirebaseWrapper::RecordException(exception, properties);
  }
  static void LogException(const std::exception& exception, const Properties& properties = {}) {
    FirebaseWrapper::RecordException(exception, properties);
  }
  static void SetPlayer(std::shared_ptr<const IPlayer> player) {
    FirebaseWrapper::SetPlayer(std::move(player));
  }
  static void AddSessionProperty(std::string key, std::string value) {
    FirebaseWrapper::SetCrashlyticsKeyValue(std::move(key), std::move(value));
  }
};

// Reports an exception and returns it: throw WithObservability(core::Format("..."));
template <std::derived_from<std::exception> E>
E WithObservability(E exception) {
  // Reported here, before the caller throws, so the report is made even if the exception is caught
  // later. With logs disabled, the exception is still returned.
  ObservabilityToolsWrapper::RecordException(exception);
  return exception;
}

}  // namespace platform
