#pragma once

#include "liveops/ads/metagame_ads_client.h"
#include "liveops/ads/rudara_ads_mediation.h"
#include "ui/framework/client_services.h"

namespace configuration {
struct RemoteConfiguration;
}

namespace liveops {

// Videos for rewards: where and when players are offered one, and what it brings them.
class RudaraAdsHandler final : public IRudaraAds {
 public:
  RudaraAdsHandler(const ui::Services& services, std::shared_ptr<IRudaraAdsMediation> mediation);

  int32_t SpeedUpMinutes() const override;
  bool HasForcedAdsEnabled() const override;
  int32_t GetEndMatchAdsPrize(const metagame::TourConfig& tourInfo, bool wonMatch) const override;
  metagame::WidgetFreeRewardPrizeDesc WidgetFreeRewardPrize() const override;

  core::Task<Coins> GetFreeCoins() override;
  core::Task<Strings> GetFreeStrings() override;
  core::Task<Rewards> GetWidgetFreeReward() override;
  core::Task<SpeedUp> BagSpeedUp(int32_t chestIndex) override;
  core::Task<Coins> EndMatchFreeCoins(bool wonMatch) override;
  core::Task<> ContinueTowerOfFortune() override;
  core::Task<> ClaimDailyPack() override;
  core::Task<> GetInterstitial(InterstitialExitMode exitMode) override;
  core::Task<> EnterTowerOfFortune() override;
  core::Task<std::string> RerollQuest() override;

  bool CanSpeedUpBags(int32_t bagIndex, bool triggerAnalytics) override;
  bool CanGetFreeCoins() const override;
  bool CanGetFreeStrings() const override;
  bool CanGetWidgetFreeReward() const override;
  bool CanEndMatchAds(const metagame::TourConfig& tourInfo, bool isWinner) override;
  bool CanContinueTowerOfFortuneWithAds() const override;
  bool CanClaimDailyAdPack() const override;
  bool CanShowInterstitial() const override;
  bool CanEnterTowerOfFortune() const override;
  bool IsQuestRerollWithAdsEnabled() const override;
  bool CanRerollQuestWithAds() const override;
  bool IsQuestRerollOutOfAdViews() const override;
  bool IsQuestRerollMissingVideo() const override;

  std::shared_ptr<IOfferwallPlacement> CreateOfferwallPlacement(const std::string& name) override;

  void LoadInterstitial() override {}  // the library loads one by itself
  void ReportRewardedButtonAnalytics(const std::string& id) override {
    _mediation->ReportRewardedButtonAnalytics(id);
  }
  void UpdatePlayerId(const std::string& playerId) override { _mediation->UpdatePlayerId(playerId); }
  core::Task<> UpdateAdsPrizeConfigAsync(core::CancelToken cancellationToken) override;
  void OnApplicationPause(bool pause) override { _mediation->OnApplicationPause(pause); }

 private:
  const configuration::RemoteConfiguration& Remote() const;
  bool IsEnabled() const;  // false if operators have switched off all ads

  // Conditions for offering the player a video.
  bool ShouldShowAdsForPlayer(const AdsPlacement& placement) const;
  bool DoesPlayerFulfillMatchesCriteria() const;
  bool HasVideosLeft(const AdsPlacement& placement) const;
  bool CanBeRewarded(const AdsPlacement& placement) const;
  bool IsBelowCoinsBalanceThreshold() const;
  bool CanOffer(const AdsPlacement& placement, bool isWanted) const;
  bool CanSpeedUp(int32_t bagIndex) const;
  bool SupportsQuestReroll() const;

  core::Task<> Watch(AdsPlacement placement);  // fails while the last video's reward is on its way
  core::Task<> WatchIfEnabled(AdsPlacement placement);
  core::Task<Coins> EarnCoins(AdsPlacement placement, core::Task<> video);
  core::Task<Rewards> EarnRewards(AdsPlacement placement);
  core::Task<> EarnElsewhere(AdsPlacement placement);

  const ui::Services _services;
  const std::shared_ptr<IRudaraAdsMediation> _mediation;
  const std::shared_ptr<analytics::RudaraAnalytics> _analytics;
  MetagameAdsClient _client;
  // True while the back end is asked for a video's reward. Answers may come after this object has gone.
  const std::shared_ptr<bool> _isEarning = std::make_shared<bool>(false);
};

// Creates the ads that operators have chosen. `services` must know the player.
std::shared_ptr<IRudaraAds> CreateRudaraAds(const ui::Services& services);

}  // namespace liveops
