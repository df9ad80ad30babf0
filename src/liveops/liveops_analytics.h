#pragma once

#include "liveops/api/liveops_sdk.h"
#include "platform/api/analytics.h"

namespace liveops {

// Reports what the modules of the live operations do. Analytics only get the allowed events.
class AnalyticsWrapper final {
 public:
  explicit AnalyticsWrapper(const LiveopsOptions& options);

  const std::shared_ptr<platform::IAnalytics>& GetInstance() const { return _analytics; }
  void SendEvent(const std::string& eventId, platform::AnalyticsParameters parameters = {}) const;

 private:
  const std::shared_ptr<platform::IAnalytics> _analytics;
  const std::optional<std::vector<std::string>> _allowList;
};

// How long something took, as events expect it: only the milliseconds beyond whole seconds.
class ReportedTime final {
 public:
  std::string ToText() const;

 private:
  const std::chrono::steady_clock::time_point _start = std::chrono::steady_clock::now();
};

}  // namespace liveops
