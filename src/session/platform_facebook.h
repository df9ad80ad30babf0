#pragma once

#include "foundation/metrics/facebook_analytics.h"

namespace platform {
class IOrvanePlatform;
}

namespace session {

// Uses the SDK of the current platform, as each session has its own.
class PlatformFacebook final : public foundation::IFacebookEvents {
 public:
  using Platform = std::function<std::shared_ptr<platform::IOrvanePlatform>()>;  // null if there is none
  explicit PlatformFacebook(Platform platform) : _platform(std::move(platform)) {}

  bool IsInitialized() const override;
  bool LogsEventsItself() const override;
  void SetDataProcessingOptions(const std::vector<std::string>& options) override;
  void SetAdvertiserTracking(bool enabled) override;
  void ActivateApp() override;
  void LogPurchase(float amount, const std::string& currency, const Parameters& parameters) override;

 private:
  foundation::IFacebookEvents* Sdk() const;  // null: there is no platform

  const Platform _platform;
};

}  // namespace session
