#pragma once

#include "platform/analytics/singular_attribution.h"
#include "platform/analytics/singular_sdk.h"
#include "platform/api/identification.h"

namespace platform {

class Facebook;

// Tells which advertisement brought the player, and reports to advertisers what the player does afterwards.
class PlatformSingular final : public core::Object {
 public:
  // `facebook`, `analytics` and `sdk` may be null; without an SDK the local one is used.
  PlatformSingular(std::shared_ptr<const Identification> identification,
                   std::shared_ptr<IPlatformLogger> logger, std::shared_ptr<Facebook> facebook,
                   std::shared_ptr<IAnalytics> analytics, std::shared_ptr<ISingularSdk> sdk = nullptr);

  // The properties that are sent with every event.
  ISingularSdk::Properties GetGlobalProperties() const { return _sdk->GetGlobalProperties(); }
  bool SetGlobalProperty(const std::string& key, const std::string& value, bool overrideExisting) {
    return _sdk->SetGlobalProperty(key, value, overrideExisting);
  }
  void UnsetGlobalProperty(const std::string& key) { _sdk->UnsetGlobalProperty(key); }
  void ClearGlobalProperties() { _sdk->ClearGlobalProperties(); }

  void SetSingularLinkHandler(std::function<void(const SingularLinkParams&)> handler) {
    _sdk->SetSingularLinkHandler(std::move(handler));
  }
  void SetDeferredDeepLinkHandler(std::function<void(const std::string& deepLink)> handler) {
    _sdk->SetDeferredDeepLinkHandler(std::move(handler));
  }

  // Attributes are an object, or null for none.
  void SendEvent(const std::string& name, const json::Value& attributes = {});
  void SendCustomRevenueEvent(const std::string& eventName, const std::string& currency, double amount,
                              const json::Value& attributes = {});

  // Empty while nothing is known.
  const std::string& AttributionCampaign() const {  // its name, or else its id
    return AttributionCampaignName().empty() ? AttributionCampaignId() : AttributionCampaignName();
  }
  const std::string& AttributionCampaignId() const { return _attribution.Get().CampaignId; }
  const std::string& AttributionCampaignName() const { return _attribution.Get().Campaign; }
  const std::string& AttributionSource() const { return _attribution.Get().Source; }
  const std::string& AttributionCreative() const { return _attribution.Get().Creative; }
  const std::string& AttributionData() const { return _attribution.Get().Data; }  // JSON
  core::Event<>& AttributionChanged() { return _attribution.AttributionChanged; }

 private:
  void ConfigureFacebook(Facebook& facebook);
  core::Task<> ConfigureFirebase();
  void ConfigureIdentifiers();
  void UpdatePlayer(const PlatformPlayer& player);

  const std::shared_ptr<const Identification> _identification;
  const std::shared_ptr<IPlatformLogger> _logger;
  const SingularAnalytics _analytics;
  const std::shared_ptr<ISingularSdk> _sdk;
  SingularAttribution _attribution;
  SingularSdkOptions _options;
  bool _isInitialized = false, _hasFacebookId = false, _isFacebookEventPending = false;
};

}  // namespace platform
