#pragma once

#include "engine/core/event.h"
#include "platform/analytics/singular_analytics.h"
#include "platform/api/i_platform_logger.h"

namespace platform {

// Which advertisement brought this player, as far as it is known. Stored on this device.
class SingularAttribution final : public core::Object {
 public:
  struct Values {
    std::string Campaign, CampaignId, Source, Creative;
    std::string Data;  // everything received, as JSON
    bool operator==(const Values&) const = default;
  };

  SingularAttribution(std::shared_ptr<IPlatformLogger> logger, const SingularAnalytics& analytics)
      : _logger(std::move(logger)), _analytics(analytics) {}

  void LoadFromPrefs();
  void OnDataReceived(const json::Value& data);

  const Values& Get() const { return _values; }
  core::Event<> AttributionChanged;  // raised by received data, not by LoadFromPrefs

 private:
  Values ParseAttributionData(const json::Value& data) const;
  void SetValues(Values values);

  const std::shared_ptr<IPlatformLogger> _logger;
  const SingularAnalytics _analytics;
  Values _values;
};

}  // namespace platform
