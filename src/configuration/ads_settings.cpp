/*
 * Ties the fields of the ad settings to their configuration names and decides which in-game ads a
 * match gets. Matches in special modes are looked up by mode, tour matches by the tour's id. Both
 * ways return the SDK's id, where an empty one means no ads on the court, and whether videos are
 * allowed. Neither looks at MinRamMemoryAcceptable or InGameAdsABGroup.
 */
#include "configuration/ads_settings.h"

#include "engine/core/fields.h"

// Each entry pairs a name with the member that holds its value. The names are string literals, so
// renaming a member leaves its key as it was, and a new member needs an entry of its own here. The
// lists stand outside the namespace and therefore spell out the full type.
FIELDS(configuration::AdsConfiguration, {"ShouldTrackNetworkState", &R::ShouldTrackNetworkState},
       {"EnableDebugLog", &R::EnableDebugLog}, {"ShouldInitializeAdQuality", &R::ShouldInitializeAdQuality},
       {"EnablePayingPlayersAdFree", &R::EnablePayingPlayersAdFree},
       {"EnableRewardedDailyLimit", &R::EnableRewardedDailyLimit},
       {"EnableInterstitialCooldown", &R::EnableInterstitialCooldown}, {"AppKey", &R::AppKey},
       {"InterstitialPlacementId", &R::InterstitialPlacementId},
       {"RewardedPlacementId", &R::RewardedPlacementId},
       {"RewardOnFailurePlacements", &R::RewardOnFailurePlacements}, {"EnabledMediator", &R::EnabledMediator})
FIELDS(configuration::AdsPackConfiguration, {"Enabled", &R::Enabled},
       {"MinTimeBeforeDailyDealsExpireInSeconds", &R::MinTimeBeforeDailyDealsExpireInSeconds})
FIELDS(configuration::InterstitialAdsConfiguration, {"Enabled", &R::Enabled},
       {"AfterRatingPopup", &R::AfterRatingPopup}, {"CooldownInSeconds", &R::CooldownInSeconds},
       {"ShowRemoveAdsBanner", &R::ShowRemoveAdsBanner}, {"ShowRemoveAdsPopup", &R::ShowRemoveAdsPopup})
FIELDS(configuration::EndMatchAdsRemoteConfiguration, {"Enabled", &R::Enabled}, {"MaxTour", &R::MaxTour})
FIELDS(configuration::BagsSpeedUpRemoteConfiguration, {"Enable", &R::Enable},
       {"SpeedUpInMinutes", &R::SpeedUpInMinutes}, {"DailyAdsLimit", &R::DailyAdsLimit},
       {"ChestAdsLimit", &R::ChestAdsLimit})
FIELDS(configuration::RudaraAdsForPayingPlayers, {"ShowForFreeCoins", &R::ShowForFreeCoins},
       {"ShowForFreeStrings", &R::ShowForFreeStrings},
       {"ShowForWidgetFreeReward", &R::ShowForWidgetFreeReward}, {"ShowForBagSpeedUp", &R::ShowForBagSpeedUp},
       {"ShowForEndMatch", &R::ShowForEndMatch},
       {"ShowForTowerOfFortuneContinue", &R::ShowForTowerOfFortuneContinue},
       {"ShowForDailyPack", &R::ShowForDailyPack}, {"ShowForInterstitial", &R::ShowForInterstitial},
       {"ShowForTowerOfFortuneEntry", &R::ShowForTowerOfFortuneEntry},
       {"ShowForQuestReroll", &R::ShowForQuestReroll})
FIELDS(configuration::PlayerTags, {"EnabledForAdvertising", &R::EnabledForAdvertising})
FIELDS(configuration::InGameAdsConfiguration, {"ActiveInGameAdsSDK", &R::ActiveInGameAdsSDK},
       {"InGameAdsABGroup", &R::InGameAdsABGroup}, {"EnabledOnTutorial", &R::EnabledOnTutorial},
       {"EnabledOnPractice", &R::EnabledOnPractice}, {"EnabledOnBullseye", &R::EnabledOnBullseye},
       {"InGameAdsEnabledTours", &R::InGameAdsEnabledTours},
       {"InGameAdsVideosEnabledTours", &R::InGameAdsVideosEnabledTours},
       {"MinRamMemoryAcceptable", &R::MinRamMemoryAcceptable})
FIELDS(configuration::GadsmeConfiguration, {"AndroidApiKey", &R::AndroidApiKey}, {"IosApiKey", &R::IosApiKey},
       {"LogLevel", &R::LogLevel}, {"UpdateFrequency", &R::UpdateFrequency},
       {"RefreshEnabled", &R::RefreshEnabled})
FIELDS(configuration::Offerwall, {"Id", &R::Id}, {"Type", &R::Type}, {"TypeValue", &R::TypeValue},
       {"TitleKey", &R::TitleKey})
FIELDS(configuration::OfferwallConfiguration, {"Enabled", &R::Enabled}, {"Offerwalls", &R::Offerwalls})
FIELDS(configuration::PromotionalVideoConfiguration, {"VideoKey", &R::VideoKey},
       {"CacheLocation", &R::CacheLocation}, {"MaxImpressionCount", &R::MaxImpressionCount},
       {"ExpirationTimestamp", &R::ExpirationTimestamp}, {"SkipDelay", &R::SkipDelay},
       {"IsPortrait", &R::IsPortrait})
FIELDS(configuration::PromotionalVideoSegmentation, {"MinTour", &R::MinTour}, {"MaxTour", &R::MaxTour},
       {"RequiresShopUnlocked", &R::RequiresShopUnlocked}, {"VideoConfiguration", &R::VideoConfiguration})

namespace configuration {

// Each mode obeys its own flag only. With the SDK "gadsme" and just EnabledOnPractice set,
// Practice returns "gadsme" while Tutorial and Bullseye return an empty id. A mode added to the
// enum gets no ads until it has a line here.
InGameAdsEventData InGameAdsConfiguration::GetConfigurationFor(GameMode gameMode) const {
  const bool isEnabled = (gameMode == GameMode::Tutorial && EnabledOnTutorial) ||
                         (gameMode == GameMode::Practice && EnabledOnPractice) ||
                         (gameMode == GameMode::Bullseye && EnabledOnBullseye);
  // Only the id is given, so AllowInGameAdsVideos keeps its default of false: these modes never
  // allow videos. If no SDK is configured, the id is empty even for an enabled mode.
  return {isEnabled ? ActiveInGameAdsSDK : ""};
}

// Uses two separate lists, one for ads and one for videos. With the SDK "gadsme", "Tour1" and
// "Tour2" in the first list and only "Tour2" in the second, "Tour1" returns "gadsme" without
// videos and "Tour2" returns "gadsme" with them. The mode flags play no part.
InGameAdsEventData InGameAdsConfiguration::GetTourConfiguration(std::string_view tourId) const {
  // Compares whole ids including their case, so "tour1" doesn't match "Tour1". An empty list
  // matches no tour, which means that ads stay off until tours are named.
  const auto has = [&](const auto& tours) { return std::ranges::find(tours, tourId) != tours.end(); };
  // The check for an SDK keeps the video flag false when none is configured, even if the tour is
  // listed. The id needs no such check, since it is then empty anyway.
  return {has(InGameAdsEnabledTours) ? ActiveInGameAdsSDK : "",
          InGameAdsSDKEnabled() && has(InGameAdsVideosEnabledTours)};
}

}  // namespace configuration
