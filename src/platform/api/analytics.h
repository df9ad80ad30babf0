#pragma once

#include "engine/core/ordered_map.h"
#include "engine/core/task.h"

namespace catalog {
class MessageRef;
}
namespace json {
class Value;
}

namespace platform {

using AnalyticsParameters = core::OrderedMap<std::string, std::string>;

class IAnalyticsLogger {
 public:
  virtual ~IAnalyticsLogger() = default;
  virtual void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) = 0;
};

// Where the game and the platform's services report what players do. Main thread.
class IAnalytics {
 public:
  using Parameters = AnalyticsParameters;

  virtual ~IAnalytics() = default;
  virtual void SendEvent(const std::string& eventId, const Parameters& parameters = {},
                         bool oneTime = false) = 0;
  void LogEvent(const std::string& eventId, const json::Value& parameters,
                bool oneTime = false);                         // an object; what is null is left out
  void Send(catalog::MessageRef event, bool oneTime = false);  // typed, under its full name

  virtual void SetIdentifier(const std::string& key, const std::string& value) = 0;  // of all later events

  // It gets all events, too, as often as it was added.
  virtual void AddLogger(std::shared_ptr<IAnalyticsLogger> logger) = 0;
  virtual void RemoveLogger(const std::shared_ptr<IAnalyticsLogger>& logger) = 0;  // takes one adding back

  // Sends now what would wait for more. Ends once it has arrived, or can't for now.
  virtual core::Task<> TriggerAllEventsUpload() = 0;
  virtual void AddTrackingConsentListener(std::function<void(bool isGranted)> listener) = 0;
};

}  // namespace platform
