#pragma once

#include "engine/core/json.h"
#include "platform/api/analytics.h"

namespace platform {

// Keeps events as "name {"parameter":"value"}".
class RecordingAnalytics final : public IAnalytics {
 public:
  std::vector<std::string> Events;

  void SendEvent(const std::string& eventId, const Parameters& parameters, bool) override {
    json::Value values = json::Object();
    for (const auto& [name, value] : parameters) values.Set(name, value);
    Events.push_back(eventId + " " + json::Write(values));
  }
  void SetIdentifier(const std::string&, const std::string&) override {}
  void AddLogger(std::shared_ptr<IAnalyticsLogger>) override {}
  void RemoveLogger(const std::shared_ptr<IAnalyticsLogger>&) override {}
  core::Task<> TriggerAllEventsUpload() override { return core::Task<>::Completed(); }
  void AddTrackingConsentListener(std::function<void(bool)>) override {}
};

}  // namespace platform
