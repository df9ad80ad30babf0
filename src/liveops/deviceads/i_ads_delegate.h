#pragma once

#include "liveops/deviceads/ad_data.h"

namespace liveops {

struct DenialReason {
  std::string Reason;
  std::string Message() const { return Reason.empty() ? "The game doesn't want an ad now" : Reason; }
};

// Receives the events of all ads, no matter which code shows them.
class IAdsDelegate {
 public:
  virtual ~IAdsDelegate() = default;

  virtual void OnAdCached(const OrvAdInfo&) {}
  virtual void OnHighValueAdCached(const OrvAdInfo&) {}
  virtual void OnAdClicked(const AdOpportunityData&) {}
  virtual void OnAdDisplayed(const AdOpportunityData&) {}
  virtual void OnAdDisplayFailed(const AdError&, const AdOpportunityData&) {}
  virtual void OnAdRewarded(const AdOpportunityData&) {}
  virtual void OnAdClosed(const AdOpportunityData&) {}
  virtual void OnAdImpression(const OrvAdInfo&, const std::string& /*placementId*/) {}
  virtual void OnBannerAdLoaded(const OrvAdInfo&, const std::string& /*placementId*/, const BannerAdSize&) {}
  virtual void OnBannerAdFailedToLoad(const AdError&, const std::string& /*placementId*/) {}
  virtual void OnBannerAdShown(const OrvAdInfo&, const std::string& /*placementId*/, const BannerAdSize&) {}
  virtual void OnBannerAdResized(const OrvAdInfo&, const std::string& /*placementId*/, const BannerAdSize&) {}

  // Returns why no ad may show now, or nullopt. Called on the library's own thread.
  virtual std::optional<DenialReason> EvaluateDisplayAttempt(AdType, const std::string& /*placementId*/) {
    return std::nullopt;
  }
};

}  // namespace liveops
