#pragma once

#include "configuration/ads_settings.h"
#include "metagame/model/shop/metagame_ads_config.h"

namespace liveops {

// Text keys for videos that fail. kWaitingVideoResponse means that another video is running,
// or that its reward is on its way.
inline constexpr const char* kVideoFailed = "failed_to_complete_video_ad";
inline constexpr const char* kWaitingVideoResponse = "waiting_for_video_response";

// A place in the game where players may watch an ad.
struct AdsPlacement {
  std::string_view Id;                                                         // for the back end
  bool configuration::RudaraAdsForPayingPlayers::*ContextFlagForPayingPlayer;  // shows the ad to payers, too
  std::string_view AdsContext = Id;                                            // for the ads library
};

namespace placements {

using Payers = configuration::RudaraAdsForPayingPlayers;
using Place = metagame::MetagameAdPlacement;
constexpr std::string_view Id(Place place) {
  return metagame::MetagameAdPlacementExtension::GetDescription(place);
}

inline constexpr AdsPlacement kFreeCoins{Id(Place::FreeCoins), &Payers::ShowForFreeCoins};
inline constexpr AdsPlacement kFreeStrings{Id(Place::FreeStrings), &Payers::ShowForFreeStrings};
inline constexpr AdsPlacement kWidgetFreeReward{Id(Place::WidgetFreeReward),
                                                &Payers::ShowForWidgetFreeReward};
inline constexpr AdsPlacement kWonMatch{Id(Place::EndMatch), &Payers::ShowForEndMatch,
                                        "DoubleRewardPlacement"};
inline constexpr AdsPlacement kLostMatch{Id(Place::EndMatch), &Payers::ShowForEndMatch,
                                         "RewardRecoveryPlacement"};
inline constexpr AdsPlacement kBagSpeedUp{Id(Place::BagSpeedUp), &Payers::ShowForBagSpeedUp};
inline constexpr AdsPlacement kTowerOfFortune{Id(Place::TowerOfFortuneContinue),
                                              &Payers::ShowForTowerOfFortuneContinue};
inline constexpr AdsPlacement kTowerOfFortuneEntry{Id(Place::LcmEntry), &Payers::ShowForTowerOfFortuneEntry};
inline constexpr AdsPlacement kDailyAdPack{Id(Place::DailyAdPack), &Payers::ShowForDailyPack};
inline constexpr AdsPlacement kQuestReroll{Id(Place::QuestReroll), &Payers::ShowForQuestReroll};
inline constexpr AdsPlacement kInterstitial{"interstitial", &Payers::ShowForInterstitial};

}  // namespace placements
}  // namespace liveops
