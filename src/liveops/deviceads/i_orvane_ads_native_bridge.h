#pragma once

#include "liveops/deviceads/ad_data.h"

namespace liveops {

struct AdsInitOptions {
  std::string ProjectId, Environment, PlayerId;
  bool StartMediation = true;                              // false: the library loads no ads
  std::chrono::milliseconds FirstSessionConfigTimeout{0};  // wait for the settings; 0: the library's default
};

// An ad of another library that somebody has seen.
struct CustomImpression {
  std::string Source, AdType, Placement, ProviderPlacementId;
  bool IsRtb = false;  // sold in a real-time auction
  std::optional<double> Revenue;
  std::string Currency = "USD";
  AdParameters Parameters;
};

struct AdRequest {
  AdType Type = AdType::Rewarded;
  std::string PlacementId, OpportunityId;  // without an opportunity, a new one is created
  AdParameters Parameters;
  std::chrono::milliseconds MaxWait{0};  // until the ad shows; 0: as long as it takes
};

ENUM(AdEvent, uint8_t, Clicked, Displayed, DisplayFailed, Rewarded, Closed)

// The outcome of an opportunity. The strategy and the lists of ads are in the library's text format.
struct AdReport {
  liveops::MediationId MediationId = liveops::MediationId::OrvMediation;
  double Revenue = 0;
  std::string PlacementId;
  AdType Type = AdType::Rewarded;
  std::string OpportunityId, ImpressionStrategy, CachedInterstitialAdInfos, CachedRewardedAdInfos,
      DisplayedAdInfos;
};

// Is told about the library's ads, on the library's own threads.
class IAdsListener {
 public:
  virtual ~IAdsListener() = default;
  virtual void OnCached(const OrvAdInfo& ad, bool isHighValue) = 0;
  virtual void OnImpression(const OrvAdInfo& ad, const std::string& placementId) = 0;
  virtual void OnEvent(AdEvent event, const AdReport& report, const AdError& error = {}) = 0;
  virtual void OnBannerLoaded(const OrvAdInfo&, const std::string& /*placementId*/, const BannerAdSize&) {}
  virtual void OnBannerFailedToLoad(const AdError&, const std::string& /*placementId*/) {}
  virtual void OnBannerShown(const OrvAdInfo&, const std::string& /*placementId*/, const BannerAdSize&) {}
  virtual void OnBannerResized(const OrvAdInfo&, const std::string& /*placementId*/, const BannerAdSize&) {}
  // Returns why no ad may show now, or nullopt.
  virtual std::optional<std::string> EvaluateDisplayAttempt(AdType type, const std::string& placementId) = 0;
};

// The maker's ads library on this device. Placements are the names of places in the game where ads may show;
// an opportunity is one moment in which an ad could have been shown there.
class IOrvaneAdsNativeBridge {
 public:
  virtual ~IOrvaneAdsNativeBridge() = default;

  virtual void Initialize(const AdsInitOptions& start, std::shared_ptr<IAdsListener> listener,
                          std::function<void()> onComplete) = 0;
  virtual std::string GetLogLevel() const = 0;
  virtual void UpdatePlayerId(const std::string& playerId) = 0;
  virtual void SetUserConsent(bool hasConsent) = 0;
  virtual void SetMetadata(const OrvAdsMetadata& metadata) = 0;
  virtual void SetConfigParams(const AdParameters& parameters) = 0;       // for choosing ads
  virtual void SetCustomEventParams(const AdParameters& parameters) = 0;  // added to the library's reports

  virtual std::string CreateAdOpportunity(AdType type, const std::string& placementId,
                                          const AdParameters& parameters = {}) = 0;
  virtual void LogOpportunityFailed(const std::string& opportunityId, AdType type,
                                    const std::string& placementId, const std::string& reason) = 0;
  virtual void LogCustomImpression(const CustomImpression& impression) = 0;
  // Call when the button that offers this placement's video has appeared.
  virtual void ReportRewardedButtonAnalytics(const std::string& placementId) = 0;

  virtual bool EvaluateShowRewardedButtonOpportunity(const std::string& placementId) = 0;
  virtual bool CheckRewardedAdFill(const std::string& placementId) = 0;  // true if an ad is loaded
  virtual void Show(const AdRequest& request) = 0;                       // the listener gets the outcome
};

}  // namespace liveops
