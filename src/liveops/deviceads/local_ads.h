#pragma once

#include "engine/core/task.h"
#include "engine/core/workers.h"
#include "liveops/deviceads/i_orvane_ads_native_bridge.h"

namespace liveops {

// Replaces the library, which only phones have. Its ads are a clip of this game; FakeAdsSettings decides their
// outcome.
class LocalAds : public core::Object, public IOrvaneAdsNativeBridge {
 public:
  void Initialize(const AdsInitOptions& start, std::shared_ptr<IAdsListener> listener,
                  std::function<void()> onComplete) override;
  std::string GetLogLevel() const override;
  void UpdatePlayerId(const std::string& playerId) override { _facts["player"] = playerId; }
  void SetUserConsent(bool hasConsent) override { _facts["consent"] = hasConsent ? "yes" : "no"; }
  void SetMetadata(const OrvAdsMetadata& metadata) override;
  void SetConfigParams(const AdParameters& parameters) override;
  void SetCustomEventParams(const AdParameters&) override {}  // LocalAds sends no reports

  std::string CreateAdOpportunity(AdType type, const std::string& placementId,
                                  const AdParameters& parameters) override;
  void LogOpportunityFailed(const std::string& opportunityId, AdType type, const std::string& placementId,
                            const std::string& reason) override;
  void LogCustomImpression(const CustomImpression&) override {}
  void ReportRewardedButtonAnalytics(const std::string&) override {}

  bool EvaluateShowRewardedButtonOpportunity(const std::string&) override { return true; }
  bool CheckRewardedAdFill(const std::string& placementId) override;
  void Show(const AdRequest& request) override { Play(request).Forget(); }

 private:
  core::Task<> Play(AdRequest request);

  AdParameters _facts;  // about the player; a real library would choose ads by them
  bool _hasAds = false;
  std::shared_ptr<IAdsListener> _listener;
  core::Workers _thread;
};

}  // namespace liveops
