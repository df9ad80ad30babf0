#pragma once

#include "platform/api/analytics.h"

namespace platform {

// Reports what a rules engine does, under the names that it is known by. Whoever listens may be another rule.
struct RulesEvents {
  std::string prefix;
  std::shared_ptr<IAnalytics> analytics;

  void SendEvent(std::string_view name, const AnalyticsParameters& parameters = {}) const {
    analytics->SendEvent(prefix + std::string(name), parameters);
  }
  // What is wrong with a criterion has the same name whosever rule it is.
  void SendProblem(const std::string& name, const AnalyticsParameters& parameters) const {
    analytics->SendEvent(name, parameters);
  }
};

}  // namespace platform
