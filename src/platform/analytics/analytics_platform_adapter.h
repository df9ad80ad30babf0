#pragma once

#include "platform/api/analytics.h"

namespace platform {

// Brings what the platform's services report to the game's own analytics.
class AnalyticsPlatformAdapter final : public IAnalytics {
 public:
  void SendEvent(const std::string& eventId, const Parameters& parameters = {},
                 bool oneTime = false) override;
  void SetIdentifier(const std::string& key, const std::string& value) override;
  void AddLogger(std::shared_ptr<IAnalyticsLogger> logger) override;
  void RemoveLogger(const std::shared_ptr<IAnalyticsLogger>& logger) override;

 private:
  std::vector<std::shared_ptr<IAnalyticsLogger>> _loggers;
};

}  // namespace platform
