#pragma once

#include "platform/api/analytics.h"

namespace platform {

// A popup that a step of a journey shows.
struct JourneyPopupAction {
  std::string Id;        // the step's, at the service
  std::string PopupId;   // the popup tool's
  bool Execute = false;  // now; else it is only made ready
  int32_t RetryCount = 0;

  bool operator==(const JourneyPopupAction& other) const {
    return Id == other.Id && PopupId == other.PopupId;
  }
};

// Reports what journeys do, as far as operators want to know.
class PlayerJourneyAnalytics {
 public:
  PlayerJourneyAnalytics(std::shared_ptr<IAnalytics> analytics, const std::vector<std::string>& enabledEvents)
      : _analytics(std::move(analytics)), _enabled(enabledEvents.begin(), enabledEvents.end()) {}

  void SendEvent(const std::string& name, const AnalyticsParameters& parameters = {}) const {
    if (_enabled.contains(name)) _analytics->SendEvent(name, parameters);
  }

 private:
  const std::shared_ptr<IAnalytics> _analytics;
  const std::set<std::string> _enabled;
};

}  // namespace platform
