#pragma once

#include "engine/core/enumeration.h"

namespace configuration {

// The ads SDK and its placements.
struct AdsConfiguration {
  bool ShouldTrackNetworkState = true, EnableDebugLog = false, ShouldInitializeAdQuality = true,
       EnablePayingPlayersAdFree = true, EnableRewardedDailyLimit = true, EnableInterstitialCooldown = true;
  std::string AppKey, InterstitialPlacementId, RewardedPlacementId;
  std::vector<std::string> RewardOnFailurePlacements;
  std::string EnabledMediator = "orvads";

  bool HasVideos() const { return EnabledMediator != "null" && EnabledMediator != "hosteditor"; }
};

// The shop's daily pack for watching an ad.
struct AdsPackConfiguration {
  bool Enabled = false;
  int64_t MinTimeBeforeDailyDealsExpireInSeconds = 180;
};

struct InterstitialAdsConfiguration {
  bool Enabled = false;
  bool AfterRatingPopup = false;
  int64_t CooldownInSeconds = 0;
  bool ShowRemoveAdsBanner = false, ShowRemoveAdsPopup = false;
};

struct EndMatchAdsRemoteConfiguration {
  bool Enabled = false;
  std::string MaxTour = "Tour4";
};

// Ads that let a bag open earlier.
struct BagsSpeedUpRemoteConfiguration {
  bool Enable = false;
  int32_t SpeedUpInMinutes = 0, DailyAdsLimit = 0, ChestAdsLimit = 0;
};

// Which rewarded ads are offered to players who have paid, too.
struct RudaraAdsForPayingPlayers {
  bool ShowForFreeCoins = false, ShowForFreeStrings = false, ShowForWidgetFreeReward = false,
       ShowForBagSpeedUp = false, ShowForEndMatch = false, ShowForTowerOfFortuneContinue = false,
       ShowForDailyPack = false, ShowForInterstitial = false, ShowForTowerOfFortuneEntry = false,
       ShowForQuestReroll = true;
};

struct PlayerTags {
  bool EnabledForAdvertising = false;
};

struct InGameAdsEventData {
  std::string InGameAdsSdkId;  // empty: no ads on the court
  bool AllowInGameAdsVideos = false;
};

// Ads on the court during matches.
struct InGameAdsConfiguration {
  enum class GameMode : int32_t { Tutorial, Practice, Bullseye };

  std::string ActiveInGameAdsSDK;  // "gadsme"; empty: none
  std::string InGameAdsABGroup = "control";
  bool EnabledOnTutorial = false, EnabledOnPractice = false, EnabledOnBullseye = false;
  std::vector<std::string> InGameAdsEnabledTours, InGameAdsVideosEnabledTours;
  int32_t MinRamMemoryAcceptable = 1900;  // megabytes; devices with no more than this show no ads

  bool InGameAdsSDKEnabled() const { return !ActiveInGameAdsSDK.empty(); }
  InGameAdsEventData GetConfigurationFor(GameMode gameMode) const;
  InGameAdsEventData GetTourConfiguration(std::string_view tourId) const;
};

ENUM(InGameAdsSdks, int32_t, None, Gadsme)

struct GadsmeConfiguration {
  static constexpr std::string_view InitializableId = "gadsme";

  std::string AndroidApiKey, IosApiKey;
  int32_t LogLevel = 1, UpdateFrequency = 0;
  bool RefreshEnabled = false;
};

struct Offerwall {
  std::string Id, Type, TypeValue, TitleKey;
};
struct OfferwallConfiguration {
  bool Enabled = false;
  std::map<std::string, Offerwall> Offerwalls;
};

// A video that advertises something to some of the players.
struct PromotionalVideoConfiguration {
  std::string VideoKey, CacheLocation;
  int32_t MaxImpressionCount = 0;
  std::string ExpirationTimestamp;
  int32_t SkipDelay = 0;
  bool IsPortrait = false;
};
struct PromotionalVideoSegmentation {
  int32_t MinTour = 1, MaxTour = 9;
  bool RequiresShopUnlocked = true;
  PromotionalVideoConfiguration VideoConfiguration;
};

}  // namespace configuration
