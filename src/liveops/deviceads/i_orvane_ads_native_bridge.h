#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/ordered_map.h"

namespace liveops {

ENUM(AdType, int32_t, Rewarded, Interstitial)

struct AdError {
  int32_t Code = 0;
  std::string Message;
};

// Somebody has seen an ad of another library.
struct CustomImpression {
  std::string Source, AdType, ProviderPlacementId, Currency = "USD";
};

// What becomes of an ad: in any order, from any thread, and not all of it.
struct AdCallbacks {
  std::function<void()> Rewarded, Closed;
  std::function<void(const std::optional<AdError>& error)> Displayed;  // or it can't be
};

// The maker's ads library, as the device has it. Placements are the names of places in the game where ads may show;
// an opportunity is one moment in which an ad could have been shown there.
class IOrvaneAdsNativeBridge {
 public:
  using Parameters = core::OrderedMap<std::string, std::string>;

  virtual ~IOrvaneAdsNativeBridge() = default;

  virtual void Initialize(const std::string& projectId, const std::string& environment,
                          const std::string& playerId, std::function<void()> onComplete) = 0;
  virtual void UpdatePlayerId(const std::string& playerId) = 0;
  virtual void SetUserConsent(bool hasConsent) = 0;
  virtual void SetPayingUser(bool isPaying) = 0;
  virtual void SetConfigParams(const Parameters& parameters) = 0;       // by which it chooses ads
  virtual void SetCustomEventParams(const Parameters& parameters) = 0;  // that go with its reports

  virtual std::string CreateAdOpportunity(AdType type, const std::string& placementId) = 0;
  virtual void LogOpportunityFailed(const std::string& opportunityId, AdType type,
                                    const std::string& placementId, const std::string& reason) = 0;
  virtual void LogCustomImpression(const CustomImpression& impression) = 0;
  virtual void ReportRewardedButtonAnalytics(const std::string& placementId) = 0;  // it was shown

  virtual bool EvaluateShowRewardedButtonOpportunity(const std::string& placementId) = 0;
  virtual bool CheckRewardedAdFill(const std::string& placementId) = 0;  // one is there
  virtual void Show(AdType type, const std::string& placementId, const std::string& opportunityId,
                    AdCallbacks callbacks) = 0;
};

}  // namespace liveops
