#pragma once

#include <source_location>

#include "engine/core/enumeration.h"
#include "engine/core/format.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"

namespace platform {

// A logger writes an entry whose level is at most its own; Suppress writes nothing.
ENUM(PlatformLogLevel, int32_t, Suppress = -1, Fatal, Error, Warn, Info, Debug, Trace)
std::string ToUpperString(PlatformLogLevel level);                     // "ERROR", the form in JSON
std::optional<PlatformLogLevel> ParseLogLevel(std::string_view text);  // in any letter case, or its number

// What every service of the platform logs through, from any thread. A service is handed a logger of its own:
//
//   _logger->WithPrefix("[Threading]");
//   _logger->LogWarning("Retrying after {0} seconds", {delay});
class IPlatformLogger {
 public:
  using Fields = core::OrderedMap<std::string, json::Value>;
  using Objects = std::initializer_list<core::Token>;  // for the message's placeholders "{0}", "{1}", …

  // A message and who logs it.
  struct Message {
    template <std::convertible_to<std::string_view> T>
    Message(const T& text, std::source_location caller = std::source_location::current())
        : text(text), caller(caller) {}

    std::string_view text;
    std::source_location caller;
  };

  virtual ~IPlatformLogger() = default;
  virtual PlatformLogLevel LogLevel() const = 0;
  virtual std::string Prefix() const = 0;

  // Returns a new logger that writes through this one and starts with its fields.
  virtual std::shared_ptr<IPlatformLogger> Extend() = 0;

  // These change this very logger. Its prefix follows those of the loggers it extends.
  virtual IPlatformLogger& WithPrefix(std::string prefix) = 0;
  virtual IPlatformLogger& WithFields(const Fields& fields) = 0;
  IPlatformLogger& WithField(const std::string& key, json::Value value) {
    Fields fields;
    fields[key] = std::move(value);
    return WithFields(fields);
  }

  void LogTrace(Message message, Objects objects = {}, const Fields& fields = {}) {
    Log(PlatformLogLevel::Trace, nullptr, message, objects, fields);
  }
  void LogDebug(Message message, Objects objects = {}, const Fields& fields = {}) {
    Log(PlatformLogLevel::Debug, nullptr, message, objects, fields);
  }
  void LogInfo(Message message, Objects objects = {}, const Fields& fields = {}) {
    Log(PlatformLogLevel::Info, nullptr, message, objects, fields);
  }
  void LogWarning(Message message, Objects objects = {}, const Fields& fields = {}) {
    Log(PlatformLogLevel::Warn, nullptr, message, objects, fields);
  }
  void LogError(Message message, Objects objects = {}, const Fields& fields = {}) {
    Log(PlatformLogLevel::Error, nullptr, message, objects, fields);
  }
  void LogFatal(Message message, Objects objects = {}, const Fields& fields = {}) {
    Log(PlatformLogLevel::Fatal, nullptr, message, objects, fields);
  }
  void LogWarning(const std::exception& exception, Message message, Objects objects = {},
                  const Fields& fields = {}) {
    Log(PlatformLogLevel::Warn, &exception, message, objects, fields);
  }
  void LogError(const std::exception& exception, Message message, Objects objects = {},
                const Fields& fields = {}) {
    Log(PlatformLogLevel::Error, &exception, message, objects, fields);
  }
  void LogFatal(const std::exception& exception, Message message, Objects objects = {},
                const Fields& fields = {}) {
    Log(PlatformLogLevel::Fatal, &exception, message, objects, fields);
  }

  // Only called for what the level lets through. Never throws.
  virtual void Write(PlatformLogLevel level, const std::exception* exception, const Message& message,
                     std::span<const core::Token> objects, const Fields& fields) noexcept = 0;

 private:
  void Log(PlatformLogLevel level, const std::exception* exception, const Message& message, Objects objects,
           const Fields& fields) {
    if (level <= LogLevel()) Write(level, exception, message, {objects.begin(), objects.size()}, fields);
  }
};

std::shared_ptr<IPlatformLogger> MakeNullPlatformLogger();  // for services that were given none

}  // namespace platform
