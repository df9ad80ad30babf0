#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/identification.h"

namespace platform {

struct PlatformLoggerOptions {
  PlatformLogLevel LogLevel = PlatformLogLevel::Info;
  bool EnableHumanReadableOutput = true;  // puts the message on a line before the JSON record
  std::string SessionId = {};             // empty: the process's own
  // Gets each entry, on the main thread unless the program is about to end; null: the engine's log.
  std::function<void(PlatformLogLevel level, const std::string& text)> Writer = {};

  static PlatformLoggerOptions DefaultOptions(PlatformEnvironment environment);
};

// Base of PlatformLogger and the loggers that extend it. Has the prefix and fields that they add to entries.
class LabellingLogger : public IPlatformLogger, public std::enable_shared_from_this<LabellingLogger> {
 public:
  std::string Prefix() const override;
  std::shared_ptr<IPlatformLogger> Extend() override;
  IPlatformLogger& WithPrefix(std::string prefix) override;
  IPlatformLogger& WithFields(const Fields& fields) override;

 protected:
  explicit LabellingLogger(Fields fields = {}) : _fields(std::move(fields)) {}
  std::string Prefixed(std::string_view text) const;
  Fields OwnFields() const;

 private:
  mutable std::mutex _mutex;
  std::string _prefix;
  Fields _fields;
};

// Writes entries to the engine's log or the game's own, with the player's id and the entry's source. All
// other loggers of the platform extend this one; its own fields win over theirs. Errors that end the program
// are written, too. Must be owned by a shared_ptr.
class PlatformLogger final : public LabellingLogger {
 public:
  explicit PlatformLogger(Identification& identification, PlatformLoggerOptions options = {});

  PlatformLogLevel LogLevel() const override { return _options.LogLevel; }
  void Write(PlatformLogLevel level, const std::exception* exception, const Message& message,
             std::span<const core::Token> objects, const Fields& fields) noexcept override;

 private:
  std::string Format(PlatformLogLevel level, const std::exception* exception, const Message& message,
                     std::span<const core::Token> objects, const Fields& fields) const;
  void OnUnhandledError(const std::exception& error) const;

  PlatformLoggerOptions _options;
  const std::string _projectId, _bundleId, _gameVersion;
  mutable std::mutex _playerMutex;
  std::string _playerId;
  core::Connection _playerUpdated, _unhandledErrors;
};

}  // namespace platform
