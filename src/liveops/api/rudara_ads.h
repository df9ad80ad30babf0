#pragma once

#include "engine/core/cancel.h"
#include "engine/core/enumeration.h"
#include "engine/core/task.h"
#include "liveops/api/offerwall.h"
#include "metagame/model/rewards/reward_base.h"
#include "metagame/model/shop/widget_free_reward_prize.h"

namespace metagame {
struct TourConfig;
}

namespace liveops {

ENUM(InterstitialExitMode, int32_t, NormalMatch, BossMode, FreeKick, PopABarrel, Bullseye)

// Why a video gave no reward. The message is the key of a text for the player.
class AdFailure : public core::Error {
 public:
  explicit AdFailure(const std::string& textKey, std::string code = {})
      : Error(textKey), Code(std::move(code)) {}
  const std::string Code;  // of the metagame or the ads library; may be empty
};

// Videos for rewards, and those between matches. A screen asks first whether it may offer one, then shows it.
// The task ends once the player has seen the video and got the reward, or fails with an AdFailure.
class IRudaraAds {
 public:
  struct Coins {
    int32_t Amount = 0, RemainingVideos = 0;
  };
  struct Strings {
    std::string Id;
    int32_t Quantity = 0, RemainingVideos = 0;
  };
  struct Rewards {
    metagame::RewardList Given;
    int32_t RemainingVideos = 0;
  };
  struct SpeedUp {
    int32_t Minutes = 0, RemainingForBag = 0, RemainingToday = 0, SecondsApplied = 0;
  };

  virtual ~IRudaraAds() = default;

  virtual int32_t SpeedUpMinutes() const = 0;  // how much sooner a bag opens after one video
  virtual bool HasForcedAdsEnabled() const = 0;
  // Returns the coins for one video.
  virtual int32_t GetEndMatchAdsPrize(const metagame::TourConfig& tourInfo, bool wonMatch) const = 0;
  virtual metagame::WidgetFreeRewardPrizeDesc WidgetFreeRewardPrize() const = 0;

  virtual core::Task<Coins> GetFreeCoins() = 0;
  virtual core::Task<Strings> GetFreeStrings() = 0;
  virtual core::Task<Rewards> GetWidgetFreeReward() = 0;
  virtual core::Task<SpeedUp> BagSpeedUp(int32_t chestIndex) = 0;
  virtual core::Task<Coins> EndMatchFreeCoins(bool wonMatch) = 0;
  virtual core::Task<> ContinueTowerOfFortune() = 0;
  virtual core::Task<> ClaimDailyPack() = 0;
  virtual core::Task<> GetInterstitial(InterstitialExitMode exitMode) = 0;
  virtual core::Task<> EnterTowerOfFortune() = 0;
  // Shows a video. Returns its impression id, which the request for another quest must contain.
  virtual core::Task<std::string> RerollQuest() = 0;

  virtual bool CanSpeedUpBags(int32_t bagIndex, bool triggerAnalytics) = 0;
  virtual bool CanGetFreeCoins() const = 0;
  virtual bool CanGetFreeStrings() const = 0;
  virtual bool CanGetWidgetFreeReward() const = 0;
  virtual bool CanEndMatchAds(const metagame::TourConfig& tourInfo, bool isWinner) = 0;  // partly random
  virtual bool CanContinueTowerOfFortuneWithAds() const = 0;
  virtual bool CanClaimDailyAdPack() const = 0;
  virtual bool CanShowInterstitial() const = 0;
  virtual bool CanEnterTowerOfFortune() const = 0;
  virtual bool IsQuestRerollWithAdsEnabled() const = 0;
  virtual bool CanRerollQuestWithAds() const = 0;
  virtual bool IsQuestRerollOutOfAdViews() const = 0;
  virtual bool IsQuestRerollMissingVideo() const = 0;

  virtual std::shared_ptr<IOfferwallPlacement> CreateOfferwallPlacement(const std::string& name) = 0;

  virtual void LoadInterstitial() = 0;
  // Call when the button that offers this placement's video has appeared.
  virtual void ReportRewardedButtonAnalytics(const std::string& placementId) = 0;
  virtual void UpdatePlayerId(const std::string& playerId) = 0;
  virtual core::Task<> UpdateAdsPrizeConfigAsync(core::CancelToken cancellationToken) = 0;
  virtual void OnApplicationPause(bool pause) = 0;
};

// Has no videos.
class NullRudaraAds : public IRudaraAds {
 public:
  int32_t SpeedUpMinutes() const override { return 0; }
  bool HasForcedAdsEnabled() const override { return false; }
  int32_t GetEndMatchAdsPrize(const metagame::TourConfig&, bool) const override { return 0; }
  metagame::WidgetFreeRewardPrizeDesc WidgetFreeRewardPrize() const override { return {}; }

  core::Task<Coins> GetFreeCoins() override { return Fail<Coins>(); }
  core::Task<Strings> GetFreeStrings() override { return Fail<Strings>(); }
  core::Task<Rewards> GetWidgetFreeReward() override { return Fail<Rewards>(); }
  core::Task<SpeedUp> BagSpeedUp(int32_t) override { return Fail<SpeedUp>(); }
  core::Task<Coins> EndMatchFreeCoins(bool) override { return Fail<Coins>(); }
  core::Task<> ContinueTowerOfFortune() override { return Fail<void>(); }
  core::Task<> ClaimDailyPack() override { return Fail<void>(); }
  core::Task<> GetInterstitial(InterstitialExitMode) override { return Fail<void>(); }
  core::Task<> EnterTowerOfFortune() override { return Fail<void>(); }
  core::Task<std::string> RerollQuest() override { return Fail<std::string>(); }

  bool CanSpeedUpBags(int32_t, bool) override { return false; }
  bool CanGetFreeCoins() const override { return false; }
  bool CanGetFreeStrings() const override { return false; }
  bool CanGetWidgetFreeReward() const override { return false; }
  bool CanEndMatchAds(const metagame::TourConfig&, bool) override { return false; }
  bool CanContinueTowerOfFortuneWithAds() const override { return false; }
  bool CanClaimDailyAdPack() const override { return false; }
  bool CanShowInterstitial() const override { return false; }
  bool CanEnterTowerOfFortune() const override { return false; }
  bool IsQuestRerollWithAdsEnabled() const override { return false; }
  bool CanRerollQuestWithAds() const override { return false; }
  bool IsQuestRerollOutOfAdViews() const override { return false; }
  bool IsQuestRerollMissingVideo() const override { return false; }

  std::shared_ptr<IOfferwallPlacement> CreateOfferwallPlacement(const std::string&) override {
    return std::make_shared<NullOfferwallPlacement>();
  }

  void LoadInterstitial() override {}
  void ReportRewardedButtonAnalytics(const std::string&) override {}
  void UpdatePlayerId(const std::string&) override {}
  core::Task<> UpdateAdsPrizeConfigAsync(core::CancelToken) override { return core::Task<>::Completed(); }
  void OnApplicationPause(bool) override {}

 private:
  template <class T>
  static core::Task<T> Fail() {
    throw AdFailure("failed_to_complete_video_ad");
    co_return T();
  }
};

}  // namespace liveops
