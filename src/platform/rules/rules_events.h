#pragma once

#include "platform/api/analytics.h"

namespace platform {

// Reports what a rules engine does, with the prefix of its events. Other rules may react to them.
struct RulesEvents {
  std::string prefix;
  std::shared_ptr<IAnalytics> analytics;

  void SendEvent(std::string_view name, const AnalyticsParameters& parameters = {}) const {
    analytics->SendEvent(prefix + std::string(name), parameters);
  }
  // Events about faulty criteria have no prefix: their names are the same for all engines.
  void SendProblem(const std::string& name, const AnalyticsParameters& parameters) const {
    analytics->SendEvent(name, parameters);
  }
};

}  // namespace platform
