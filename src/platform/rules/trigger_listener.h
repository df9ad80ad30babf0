#pragma once

#include "platform/api/analytics.h"

namespace platform {

// Something that a player did, as analytics heard of it.
struct TriggerEvent {
  std::string EventName;
  AnalyticsParameters Parameters;
};

// Hears every event of analytics as long as it lives. Most events concern nobody: `listen` should be quick to find
// out. It may end the listener, so let it hold a core::Ref to whom it calls.
class TriggerListener {
 public:
  using Listen = std::function<void(const std::string& eventName, const AnalyticsParameters& parameters)>;

  TriggerListener(std::shared_ptr<IAnalytics> analytics, Listen listen);
  ~TriggerListener();
  TriggerListener(const TriggerListener&) = delete;

 private:
  const std::shared_ptr<IAnalytics> _analytics;
  const std::shared_ptr<IAnalyticsLogger> _logger;
};

}  // namespace platform
