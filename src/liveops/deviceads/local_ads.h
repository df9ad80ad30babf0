#pragma once

#include "engine/core/workers.h"
#include "liveops/deviceads/i_orvane_ads_native_bridge.h"

namespace liveops {

// Stands in for the library, which only phones have: its ads are a clip of this game. What becomes of them says
// device-ads.json in the data folder, read for each:
//
//   {"rewarded": "watched", "interstitial": "shown", "seconds": 5}
//
// They may also be "closed" too early or "failed", there may be none ("nofill"), or no answer ("silent").
class LocalAds final : public IOrvaneAdsNativeBridge {
 public:
  void Initialize(const std::string& projectId, const std::string& environment, const std::string& playerId,
                  std::function<void()> onComplete) override;
  void UpdatePlayerId(const std::string& playerId) override { _knows["player"] = playerId; }
  void SetUserConsent(bool hasConsent) override { _knows["consent"] = hasConsent ? "yes" : "no"; }
  void SetPayingUser(bool isPaying) override { _knows["paying"] = isPaying ? "yes" : "no"; }
  void SetConfigParams(const Parameters& parameters) override;
  void SetCustomEventParams(const Parameters&) override {}  // it reports to nobody

  std::string CreateAdOpportunity(AdType type, const std::string& placementId) override;
  void LogOpportunityFailed(const std::string& opportunityId, AdType type, const std::string& placementId,
                            const std::string& reason) override;
  void LogCustomImpression(const CustomImpression&) override {}
  void ReportRewardedButtonAnalytics(const std::string&) override {}

  bool EvaluateShowRewardedButtonOpportunity(const std::string&) override { return true; }
  bool CheckRewardedAdFill(const std::string& placementId) override;
  void Show(AdType type, const std::string& placementId, const std::string& opportunityId,
            AdCallbacks callbacks) override;

 private:
  Parameters _knows;  // by which a real one would choose
  core::Workers _thread;
};

}  // namespace liveops
