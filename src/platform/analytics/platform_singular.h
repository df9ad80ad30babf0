#pragma once

#include "platform/api/analytics.h"
#include "platform/api/platform_logger.h"

namespace platform {

// Where the player was won, and what he does since, for those who advertise. Without their SDK on this device
// nothing is known of the first, and the second is told to analytics alone.
class PlatformSingular {
 public:
  PlatformSingular(std::shared_ptr<IPlatformLogger> logger, std::shared_ptr<IAnalytics> analytics);

  void SendEvent(const std::string& name, const IAnalytics::Parameters& attributes = {});

  std::string AttributionSource, AttributionCampaignName, AttributionCampaignId, AttributionCreative;

 private:
  const std::shared_ptr<IPlatformLogger> _logger;
  const std::shared_ptr<IAnalytics> _analytics;  // may be null
};

}  // namespace platform
