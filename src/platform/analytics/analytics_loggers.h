#pragma once

#include "platform/api/analytics.h"

namespace platform {

// The loggers that get each event, in the order in which they were added.
class AnalyticsLoggers {
 public:
  void Add(std::shared_ptr<IAnalyticsLogger> logger) { _loggers.push_back(std::move(logger)); }
  void Remove(const std::shared_ptr<IAnalyticsLogger>& logger);  // undoes one Add; no-op if there was none

  // If a logger throws, the others still get the event.
  void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) const;

 private:
  std::vector<std::shared_ptr<IAnalyticsLogger>> _loggers;
};

// Shows events in the log.
class ConsoleAnalyticsLogger final : public IAnalyticsLogger {
 public:
  void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
};

}  // namespace platform
