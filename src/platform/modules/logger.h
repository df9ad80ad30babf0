#pragma once

#include "engine/core/log.h"

// The game's logger: a second, coarser filter over engine/core/log.h, and loggers that carry a context.
//
//   const LoggerInstance log = Logger::ForContext(std::make_shared<MatchServerEnricher>(matchId, players));
//   log.LogWarning("Player {player} left early", {player});

namespace platform {

using LogLevel = logging::Level;

// What modules log through without knowing the game's logger.
class ILogger {
 public:
  virtual ~ILogger() = default;
  virtual void LogDebug(std::string_view message, logging::Values objects = {}) const = 0;
  virtual void LogInfo(std::string_view message, logging::Values objects = {}) const = 0;
  virtual void LogWarning(std::string_view message, logging::Values objects = {}) const = 0;
  virtual void LogError(std::string_view message, logging::Values objects = {}) const = 0;
  virtual void LogError(const std::exception& exception, std::string_view message,
                        logging::Values objects = {}) const = 0;
};

class NullLogger final : public ILogger {
 public:
  void LogDebug(std::string_view, logging::Values) const override {}
  void LogInfo(std::string_view, logging::Values) const override {}
  void LogWarning(std::string_view, logging::Values) const override {}
  void LogError(std::string_view, logging::Values) const override {}
  void LogError(const std::exception&, std::string_view, logging::Values) const override {}
};

// Writes warnings and errors, each with what its enricher adds. Lower levels are always dropped.
class LoggerInstance final : public ILogger {
 public:
  explicit LoggerInstance(std::shared_ptr<const logging::Enricher> enricher)
      : _enricher(std::move(enricher)) {}

  void LogVerbose(std::string_view, logging::Values = {}) const {}
  void LogDebug(std::string_view, logging::Values = {}) const override {}
  void LogInfo(std::string_view, logging::Values = {}) const override {}
  void LogWarning(std::string_view message, logging::Values objects = {}) const override;
  void LogError(std::string_view message, logging::Values objects = {}) const override;
  void LogError(const std::exception& exception, std::string_view message,
                logging::Values objects = {}) const override;

 private:
  void Write(LogLevel level, const std::exception* exception, std::string_view message,
             logging::Values objects) const;

  std::shared_ptr<const logging::Enricher> _enricher;
};

struct Logger {
  // The lowest level that any logger writes. Set by the composition root.
  static inline std::atomic<LogLevel>& LoggingLevelSwitch = logging::MinimumLevel;
  // The lowest level that the functions below let through. Set from the remote configuration.
  static inline std::atomic<LogLevel> EnabledLogLevel = LogLevel::Debug;

  static bool ShouldLog(LogLevel level) { return level >= EnabledLogLevel; }
  static void LogError(std::string_view message, logging::Values objects = {});
  static void LogError(const std::exception& exception, std::string_view message,
                       logging::Values objects = {});
  static void LogFatal(std::string_view message, logging::Values objects = {});

  static LoggerInstance ForContext(std::shared_ptr<const logging::Enricher> enricher) {
    return LoggerInstance(std::move(enricher));
  }
};

// For modules that were given no logger of their own.
struct ModuleLogger {
  static inline std::shared_ptr<const ILogger> logger = std::make_shared<NullLogger>();
};

}  // namespace platform
