#pragma once

#include "engine/core/completion.h"
#include "engine/core/task.h"
#include "foundation/modules/gdpr_helper.h"
#include "liveops/ads/ads_placement.h"
#include "liveops/deviceads/i_ads_delegate.h"

namespace metagame {
class IMetagameLifetimeEvents;
}
namespace net {
class IMetagameClientHandler;
}
namespace platform {
class PlatformSingular;
}

namespace liveops {

class OrvaneAdsManager;

// Shows ads. If operators have chosen no mediator, the game uses NullAdsMediation.
class IRudaraAdsMediation {
 public:
  virtual ~IRudaraAdsMediation() = default;
  virtual bool HasVideoAvailable(const AdsPlacement& placement) const = 0;
  virtual core::Task<> Show(AdsPlacement placement) = 0;  // ends when the ad was seen, or with an AdFailure
  virtual void ReportOpportunityFailed(const AdsPlacement& placement, const char* reason) = 0;
  virtual void ReportRewardedButtonAnalytics(const std::string& placementId) = 0;
  virtual void UpdatePlayerId(const std::string& playerId) = 0;
  virtual void OnApplicationPause(bool pause) = 0;
};

class NullAdsMediation final : public IRudaraAdsMediation {
 public:
  bool HasVideoAvailable(const AdsPlacement&) const override { return false; }
  core::Task<> Show(AdsPlacement placement) override;
  void ReportOpportunityFailed(const AdsPlacement&, const char*) override {}
  void ReportRewardedButtonAnalytics(const std::string&) override {}
  void UpdatePlayerId(const std::string&) override {}
  void OnApplicationPause(bool) override {}
};

// Shows ads with the ads library.
class OrvAdsMediation final : public IRudaraAdsMediation,
                              public IAdsDelegate,
                              public core::Object,
                              public std::enable_shared_from_this<OrvAdsMediation> {
 public:
  struct Dependencies {
    std::string PlayerId, Environment;
    bool IsPayer = false;
    std::vector<std::string> RewardOnFailurePlacements;       // AdsContexts that reward even failed videos
    std::shared_ptr<platform::PlatformSingular> Attribution;  // may be null
    std::shared_ptr<net::IMetagameClientHandler> ClientHandler;
    std::shared_ptr<metagame::IMetagameLifetimeEvents> LifetimeEvents;
  };
  static constexpr const char* kInterstitialCooldownKey = "InterstitialCooldown";  // when the last ad ended

  OrvAdsMediation(OrvaneAdsManager& ads, Dependencies surroundings);
  void InitializeSDK();  // call this first

  bool HasVideoAvailable(const AdsPlacement& placement) const override;
  core::Task<> Show(AdsPlacement placement) override;
  void ReportOpportunityFailed(const AdsPlacement& placement, const char* reason) override;
  void ReportRewardedButtonAnalytics(const std::string& placementId) override;
  void UpdatePlayerId(const std::string& playerId) override;
  void OnApplicationPause(bool pause) override { _isPaused = pause; }
  // An ad can only have loaded if the library has started.
  void OnAdCached(const OrvAdInfo&) override { FlushRewardedButtonReports(); }

 private:
  void ApplyConsent(foundation::GDPRConsentStatus status);
  void PushAttribution();
  void FlushRewardedButtonReports();
  core::Task<> Ask(const AdsPlacement& placement);
  core::Task<> FailIfUnanswered(core::CompletionSource<> shown);

  OrvaneAdsManager& _ads;
  const Dependencies _surroundings;
  std::set<std::string> _pendingRewardedButtonReports;  // until the library has started
  core::Completion _holdingConnection;                  // keeps the session while an ad shows
  bool _isPaused = false;
};

}  // namespace liveops
