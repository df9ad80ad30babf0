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
  // `parameters` is an object, whose null members are left out.
  void LogEvent(const std::string& eventId, const json::Value& parameters, bool oneTime = false);
  void Send(catalog::MessageRef event, bool oneTime = false);  // sent under the message's full name

  virtual void SetIdentifier(const std::string& key, const std::string& value) = 0;  // for all later events

  // The logger gets all events, too. One that was added twice gets them twice.
  virtual void AddLogger(std::shared_ptr<IAnalyticsLogger> logger) = 0;
  virtual void RemoveLogger(const std::shared_ptr<IAnalyticsLogger>& logger) = 0;  // undoes one AddLogger

  // Sends waiting events now. Ends once they are delivered, or delivery fails.
  virtual core::Task<> TriggerAllEventsUpload() = 0;
  virtual void AddTrackingConsentListener(std::function<void(bool isGranted)> listener) = 0;
};

}  // namespace platform
