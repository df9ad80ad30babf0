#pragma once

#include "platform/api/analytics.h"

namespace platform {

// Something that a player did, as reported to analytics.
struct TriggerEvent {
  std::string EventName;
  AnalyticsParameters Parameters;
};

// Calls `listen` for every analytics event, as long as this object lives. `listen` should return quickly, as
// most events concern nobody. It may destroy this object and its owner, so it should refer to the owner by a
// core::Ref.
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
