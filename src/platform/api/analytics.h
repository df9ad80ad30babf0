#pragma once

#include "engine/core/ordered_map.h"

namespace platform {

using AnalyticsParameters = core::OrderedMap<std::string, std::string>;

class IAnalyticsLogger {
 public:
  virtual ~IAnalyticsLogger() = default;
  virtual void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) = 0;
};

// Where the platform's services report what players do. Main thread.
class IAnalytics {
 public:
  using Parameters = AnalyticsParameters;

  virtual ~IAnalytics() = default;
  virtual void SendEvent(const std::string& eventId, const Parameters& parameters = {},
                         bool oneTime = false) = 0;
  virtual void SetIdentifier(const std::string& key, const std::string& value) = 0;  // of all later events

  // It gets all events, too, as often as it was added.
  virtual void AddLogger(std::shared_ptr<IAnalyticsLogger> logger) = 0;
  virtual void RemoveLogger(const std::shared_ptr<IAnalyticsLogger>& logger) = 0;  // takes one adding back
};

}  // namespace platform
