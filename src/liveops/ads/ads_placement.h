#pragma once

#include "configuration/ads_settings.h"

namespace liveops {

inline constexpr const char* kVideoFailed = "failed_to_complete_video_ad";          // texts
inline constexpr const char* kWaitingVideoResponse = "waiting_for_video_response";  // for the one before

// A place in the game where players may watch an ad.
struct AdsPlacement {
  std::string_view Id;                                                         // for the back end
  bool configuration::RudaraAdsForPayingPlayers::*ContextFlagForPayingPlayer;  // whether payers see it, too
  std::string_view AdsContext = Id;                                            // for the ads library
};

namespace placements {

using Payers = configuration::RudaraAdsForPayingPlayers;
inline constexpr AdsPlacement kFreeCoins{"freeCoinsVideoAds", &Payers::ShowForFreeCoins};
inline constexpr AdsPlacement kFreeStrings{"freeStringsVideoAds", &Payers::ShowForFreeStrings};
inline constexpr AdsPlacement kWidgetFreeReward{"widgetFreeReward", &Payers::ShowForWidgetFreeReward};
inline constexpr AdsPlacement kWonMatch{"endMatchVideoAds", &Payers::ShowForEndMatch,
                                        "DoubleRewardPlacement"};
inline constexpr AdsPlacement kLostMatch{"endMatchVideoAds", &Payers::ShowForEndMatch,
                                         "RewardRecoveryPlacement"};
inline constexpr AdsPlacement kBagSpeedUp{"bagSpeedUpVideoAds", &Payers::ShowForBagSpeedUp};
inline constexpr AdsPlacement kTowerOfFortune{"towerOfFortuneContinueVideoAds",
                                              &Payers::ShowForTowerOfFortuneContinue};
inline constexpr AdsPlacement kTowerOfFortuneEntry{"lcmEntryAds", &Payers::ShowForTowerOfFortuneEntry};
inline constexpr AdsPlacement kDailyAdPack{"dailyPackVideoAds", &Payers::ShowForDailyPack};
inline constexpr AdsPlacement kQuestReroll{"questRerollVideoAds", &Payers::ShowForQuestReroll};
inline constexpr AdsPlacement kInterstitial{"interstitial", &Payers::ShowForInterstitial};

}  // namespace placements
}  // namespace liveops
