#pragma once

#include "engine/core/json.h"
#include "platform/api/analytics.h"

namespace platform {

// Records events as "name {"parameter":"value"}", and passes them to its loggers.
class RecordingAnalytics final : public IAnalytics {
 public:
  std::vector<std::string> Events;

  void SendEvent(const std::string& eventId, const Parameters& parameters = {},
                 bool oneTime = false) override {
    json::Value values = json::Object();
    for (const auto& [name, value] : parameters) values.Set(name, value);
    Events.push_back(eventId + " " + json::Write(values));
    for (const auto& logger : std::vector(_loggers)) logger->LogEvent(eventId, parameters, oneTime);
  }
  void SetIdentifier(const std::string&, const std::string&) override {}
  void AddLogger(std::shared_ptr<IAnalyticsLogger> logger) override { _loggers.push_back(std::move(logger)); }
  void RemoveLogger(const std::shared_ptr<IAnalyticsLogger>& logger) override {
    std::erase(_loggers, logger);
  }
  core::Task<> TriggerAllEventsUpload() override { return core::Task<>::Completed(); }
  void AddTrackingConsentListener(std::function<void(bool)>) override {}

 private:
  std::vector<std::shared_ptr<IAnalyticsLogger>> _loggers;
};

}  // namespace platform
