#pragma once

#include "platform/api/analytics.h"

namespace platform {

// Brings what the platform's services report to the game's own analytics.
class AnalyticsPlatformAdapter final : public IAnalytics {
 public:
  void SendEvent(const std::string& eventId, const Parameters& parameters = {},
                 bool oneTime = false) override;
};

}  // namespace platform
