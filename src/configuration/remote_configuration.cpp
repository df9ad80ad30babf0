/*
 * Turns the operators' JSON settings into a RemoteConfiguration and answers a few questions about
 * it. The field tables tie JSON keys to members; FromJson reads through them on top of the
 * defaults, then makes the corrections that the tables can't express and keeps the payload.
 * ToString gives back that payload, while the other queries look at the members as they are at the
 * time of the call. So a change made to a member after loading alters the queries' answers but not
 * the text.
 */
#include "configuration/remote_configuration.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"

// Each entry pairs a JSON key with a pointer to a member, where R stands for the struct named
// first. A member added to the header without an entry here keeps its default whatever the payload
// says, and an entry whose member is gone doesn't compile. The keys are part of the format of
// remote_config.json, so renaming a member must leave its string alone. The second table takes
// over the entries of the HapticsConfiguration base through json::BaseFields, so they needn't be
// repeated.
FIELDS(configuration::SwipeCalibrationConfiguration, {"Enabled", &R::Enabled}, {"MinRange", &R::MinRange},
       {"MaxRange", &R::MaxRange}, {"DefaultValue", &R::DefaultValue})
FIELDS(
    configuration::RemoteConfiguration, {json::BaseFields<configuration::HapticsConfiguration>()},
    {"TarrowConnectionTimeout", &R::TarrowConnectionTimeout},
    {"TarrowConnectionRetries", &R::TarrowConnectionRetries},
    {"EnableRestartOnErrors", &R::EnableRestartOnErrors},
    {"EnableRestartOnForceDisconnect", &R::EnableRestartOnForceDisconnect},
    {"EnableHoldRequestsWhileReconnecting", &R::EnableHoldRequestsWhileReconnecting},
    {"EnableSilentMetagameReconnection", &R::EnableSilentMetagameReconnection},
    {"MetagameForceDisconnectionThreshold", &R::MetagameForceDisconnectionThreshold},
    {"MetagameHealthcheckThreshold", &R::MetagameHealthcheckThreshold},
    {"EnableMetagameHealthcheck", &R::EnableMetagameHealthcheck},
    {"MetagameHealthcheckPeriod", &R::MetagameHealthcheckPeriod},
    {"MaxMetagameLagToleranceForWifiPopup", &R::MaxMetagameLagToleranceForWifiPopup},
    {"EnableForceDisconnectOnBackground", &R::EnableForceDisconnectOnBackground},
    {"EnableDisposeOnQuit", &R::EnableDisposeOnQuit},
    {"AsyncMetagameRegionClient", &R::AsyncMetagameRegionClient},
    {"EnableCustomRegions", &R::EnableCustomRegions}, {"PingConfiguration", &R::PingConfiguration},
    {"EnableItemsConfigRefresh", &R::EnableItemsConfigRefresh},
    {"ApplicationLogLevel", &R::ApplicationLogLevel},
    {"LogAnalyticsOnObservability", &R::LogAnalyticsOnObservability},
    {"EnableAndroidVulkan", &R::EnableAndroidVulkan}, {"EnableGamepad", &R::EnableGamepad},
    {"LoadingForceCompletionTime", &R::LoadingForceCompletionTime},
    {"LumettaConfiguration", &R::LumettaConfiguration},
    {"GameLoaderDebugConfiguration", &R::GameLoaderDebugConfiguration},
    {"LoadingTrackerConfiguration", &R::LoadingTrackerConfiguration},
    {"DeprecatedAnalyticEvents", &R::DeprecatedAnalyticEvents},
    {"UseNewManualFirebaseEventsSuffix", &R::UseNewManualFirebaseEventsSuffix},
    {"ManualFirebaseEvents", &R::ManualFirebaseEvents},
    {"NewRevenueTrackerEnabled", &R::NewRevenueTrackerEnabled},
    {"DisableFbPurchaseLog", &R::DisableFbPurchaseLog},
    {"GoogleSignInConfiguration", &R::GoogleSignInConfiguration},
    {"SoftUpdatePopupConfiguration", &R::SoftUpdatePopupConfiguration},
    {"DeleteBundlesConfiguration", &R::DeleteBundlesConfiguration},
    {"AssetBundleConfiguration", &R::AssetBundleConfiguration},
    {"BundleDownloadQueueConfiguration", &R::BundleDownloadQueueConfiguration},
    {"BackgroundDownloadQueue", &R::BackgroundDownloadQueue}, {"NonPopupDownloads", &R::NonPopupDownloads},
    {"CustomizationAssetsConfiguration", &R::CustomizationAssetsConfiguration},
    {"TourAssetsOverrideConfiguration", &R::TourAssetsOverrideConfiguration},
    {"ArenaVideoSettings", &R::ArenaVideoSettings}, {"MainHub", &R::MainHub},
    {"Notification", &R::Notification},
    {"NotificationImagesConfiguration", &R::NotificationImagesConfiguration},
    {"QualitySettings", &R::QualitySettings}, {"ShaderWarmupConfiguration", &R::ShaderWarmupConfiguration},
    {"TutorialShaderWarmupConfiguration", &R::TutorialShaderWarmupConfiguration},
    {"UIDragConfiguration", &R::UIDragConfiguration},
    {"UpdateFrequencyConfiguration", &R::UpdateFrequencyConfiguration},
    {"ScreenDpiReferenceValue", &R::ScreenDpiReferenceValue},
    {"ScreenDpiDefaultValue", &R::ScreenDpiDefaultValue}, {"SoundConfiguration", &R::SoundConfiguration},
    {"EnableStrokeTypeIndicator", &R::EnableStrokeTypeIndicator},
    {"DisableDefaultStrokeTypeIndicatorAtTour", &R::DisableDefaultStrokeTypeIndicatorAtTour},
    {"DisableStrongShotTutorial", &R::DisableStrongShotTutorial},
    {"TimeToAllowCancelMatchmaking", &R::TimeToAllowCancelMatchmaking},
    {"VibrateOnMatchFoundAfterElapsedTime", &R::VibrateOnMatchFoundAfterElapsedTime},
    {"GameplayLatencySamplingPeriod", &R::GameplayLatencySamplingPeriod},
    {"SwipeCalibration", &R::SwipeCalibration}, {"SwipeAssistConfiguration", &R::SwipeAssistConfiguration},
    {"MatchmakingConfiguration", &R::MatchmakingConfiguration},
    {"MatchmakingScreenConfiguration", &R::MatchmakingScreenConfiguration},
    {"MatchmakingStringFilter", &R::MatchmakingStringFilter}, {"ForcedBotMatches", &R::ForcedBotMatches},
    {"EnableFriendMatch", &R::EnableFriendMatch},
    {"FriendlyMatchConfiguration", &R::FriendlyMatchConfiguration},
    {"EnableFriendlyMatchTourSelection", &R::EnableFriendlyMatchTourSelection},
    {"TutorialConfiguration", &R::TutorialConfiguration},
    {"TutorialBasicAnimationTestConfiguration", &R::TutorialBasicAnimationTestConfiguration},
    {"DualCharacterEffect", &R::DualCharacterEffect},
    {"SignatureMovesConfiguration", &R::SignatureMovesConfiguration},
    {"BoostersConfiguration", &R::BoostersConfiguration}, {"EnableBullseye", &R::EnableBullseye},
    {"BullseyeFaqSectionId", &R::BullseyeFaqSectionId}, {"BullseyeCurrencyType", &R::BullseyeCurrencyType},
    {"SuperBullseyeConfiguration", &R::SuperBullseyeConfiguration},
    {"EnableTournaments", &R::EnableTournaments},
    {"EnableMainMenuTournamentsPlayButton", &R::EnableMainMenuTournamentsPlayButton},
    {"EnableTournamentRankUpAnimation", &R::EnableTournamentRankUpAnimation},
    {"TournamentEventPopupMinTour", &R::TournamentEventPopupMinTour},
    {"TournamentFaqSectionId", &R::TournamentFaqSectionId},
    {"TournamentConfiguration", &R::TournamentConfiguration},
    {"TournamentGroupConfiguration", &R::TournamentGroupConfiguration},
    {"TournamentLeagueRecommendation", &R::TournamentLeagueRecommendation},
    {"GachaConfiguration", &R::GachaConfiguration}, {"PopABarrelConfiguration", &R::PopABarrelConfiguration},
    {"BlitzConfiguration", &R::BlitzConfiguration}, {"FreeKickConfiguration", &R::FreeKickConfiguration},
    {"BossModeConfiguration", &R::BossModeConfiguration},
    {"FootballConfiguration", &R::FootballConfiguration},
    {"TowerOfFortuneConfiguration", &R::TowerOfFortuneConfiguration},
    {"TicketsRefactorConfiguration", &R::TicketsRefactorConfiguration},
    {"SeasonTokensEnabled", &R::SeasonTokensEnabled},
    {"CommunityEventsConfiguration", &R::CommunityEventsConfiguration},
    {"MainMenuPlayButtonConfiguration", &R::MainMenuPlayButtonConfiguration},
    {"LiveopsSDKConfiguration", &R::LiveopsSDKConfiguration},
    {"LiveopsToolsConfiguration", &R::LiveopsToolsConfiguration},
    {"PlayerJourneyConfiguration", &R::PlayerJourneyConfiguration},
    {"QelRemoteActions", &R::QelRemoteActions}, {"EnableLiveopsPopupOffers", &R::EnableLiveopsPopupOffers},
    {"GrandTourConfiguration", &R::GrandTourConfiguration},
    {"TrophyRoadConfiguration", &R::TrophyRoadConfiguration},
    {"TrophiesPerChampionConfiguration", &R::TrophiesPerChampionConfiguration},
    {"TourMechanicConfiguration", &R::TourMechanicConfiguration},
    {"QuestConfiguration", &R::QuestConfiguration}, {"EnableQuestNavigation", &R::EnableQuestNavigation},
    {"ReengagementConfiguration", &R::ReengagementConfiguration},
    {"LeaguePointsConfiguration", &R::LeaguePointsConfiguration},
    {"LeagueRankUpAnimationRemoteConfig", &R::LeagueRankUpAnimationRemoteConfig},
    {"LeaderboardConfiguration", &R::LeaderboardConfiguration},
    {"PlayerTitlesConfiguration", &R::PlayerTitlesConfiguration}, {"ChampionBadge", &R::ChampionBadge},
    {"Rating", &R::Rating}, {"RatingConfig", &R::RatingConfig},
    {"EnableNativeRatingPopup", &R::EnableNativeRatingPopup},
    {"EnableNativeSoftRatingPopup", &R::EnableNativeSoftRatingPopup},
    {"EnableCustomRatingPopup", &R::EnableCustomRatingPopup},
    {"EnableCustomSoftRatingPopup", &R::EnableCustomSoftRatingPopup},
    {"EnableClubCheerUpBag", &R::EnableClubCheerUpBag}, {"EnableClubShareReplay", &R::EnableClubShareReplay},
    {"ClubMaxTrophiesSettings", &R::ClubMaxTrophiesSettings},
    {"ClubsAdvancedSearch", &R::ClubsAdvancedSearch},
    {"ClubInvitationConfiguration", &R::ClubInvitationConfiguration},
    {"ClubInviteLinkConfiguration", &R::ClubInviteLinkConfiguration},
    {"EnableMainMenuInviteFriends", &R::EnableMainMenuInviteFriends},
    {"EnableCrossPromo", &R::EnableCrossPromo}, {"EnableRedemptionCode", &R::EnableRedemptionCode},
    {"EnableCustomerSupport", &R::EnableCustomerSupport}, {"EnableInboxNews", &R::EnableInboxNews},
    {"EnableInboxClaims", &R::EnableInboxClaims}, {"EnableMailbox", &R::EnableMailbox},
    {"MailboxInboxMailTypes", &R::MailboxInboxMailTypes},
    {"MailboxInboxEventTypes", &R::MailboxInboxEventTypes}, {"AdsConfiguration", &R::AdsConfiguration},
    {"PromotionalVideoSegmentation", &R::PromotionalVideoSegmentation},
    {"AdsPackConfiguration", &R::AdsPackConfiguration}, {"InterstitialAds", &R::InterstitialAds},
    {"EndMatchAdsConfigs", &R::EndMatchAdsConfigs}, {"BagsSpeedUp", &R::BagsSpeedUp},
    {"AdsForPayingPlayers", &R::AdsForPayingPlayers}, {"PlayerTags", &R::PlayerTags},
    {"InGameAdsConfiguration", &R::InGameAdsConfiguration}, {"GadsmeConfiguration", &R::GadsmeConfiguration},
    {"OfferwallConfiguration", &R::OfferwallConfiguration},
    {"EnableFreeStringsVideoReward", &R::EnableFreeStringsVideoReward},
    {"EnableFreeCoinsVideoReward", &R::EnableFreeCoinsVideoReward},
    {"EnableWidgetFreeReward", &R::EnableWidgetFreeReward}, {"MinMatchesToShowAds", &R::MinMatchesToShowAds},
    {"MinimumMatchesToShowRemoteOffers", &R::MinimumMatchesToShowRemoteOffers},
    {"MinimumMatchesToShowAutomaticPopupOffers", &R::MinimumMatchesToShowAutomaticPopupOffers},
    {"OfferViewConfiguration", &R::OfferViewConfiguration}, {"OfferDiscount", &R::OfferDiscount},
    {"EnableOffersRevamp", &R::EnableOffersRevamp}, {"EnableDetailedOffers", &R::EnableDetailedOffers},
    {"BlackFridayPopupConfiguration", &R::BlackFridayPopupConfiguration},
    {"ExternalStoreConfiguration", &R::ExternalStoreConfiguration},
    {"RollingOfferConfiguration", &R::RollingOfferConfiguration},
    {"DailyDealsConfiguration", &R::DailyDealsConfiguration},
    {"StringProgressiveDiscount", &R::StringProgressiveDiscount},
    {"CurrencyProgressiveDiscount", &R::CurrencyProgressiveDiscount}, {"PiggyBank", &R::PiggyBank},
    {"CoinsPiggyBank", &R::CoinsPiggyBank}, {"Premium", &R::Premium},
    {"ProPassPopupConfiguration", &R::ProPassPopupConfiguration},
    {"ProPassContextualPopupConfiguration", &R::ProPassContextualPopupConfiguration},
    {"NewBattlePassPopupRevampEnabled", &R::NewBattlePassPopupRevampEnabled},
    {"BattlePassUILayout", &R::BattlePassUILayout},
    {"OutOfCurrencyOfferConfiguration", &R::OutOfCurrencyOfferConfiguration},
    {"PlayerStoreOrdering", &R::PlayerStoreOrdering},
    {"StoreScrollingConfiguration", &R::StoreScrollingConfiguration},
    {"CustomLocalizationKeys", &R::CustomLocalizationKeys}, {"CustomPopupConfig", &R::CustomPopupConfig},
    {"CustomOneTimePopupConfigurations", &R::CustomOneTimePopupConfigurations},
    {"WhatsNewNotificationConfiguration", &R::WhatsNewNotificationConfiguration},
    {"MainMenuWidgets", &R::MainMenuWidgets},
    {"MainHubPresenterConfiguration", &R::MainHubPresenterConfiguration},
    {"PanningMainHubCameraEnabled", &R::PanningMainHubCameraEnabled},
    {"EnableFullBagsPopup", &R::EnableFullBagsPopup},
    {"EnableConsumablePopupRevamp", &R::EnableConsumablePopupRevamp}, {"EnableSkins", &R::EnableSkins},
    {"EnableFavoriteStrings", &R::EnableFavoriteStrings},
    {"ShowStringSkillsInConsumableCard", &R::ShowStringSkillsInConsumableCard},
    {"NylonStringsThreshold", &R::NylonStringsThreshold},
    {"TotalStringsThreshold", &R::TotalStringsThreshold},
    {"UnlimitedNylonStringsConfiguration", &R::UnlimitedNylonStringsConfiguration},
    {"StringTradeConfiguration", &R::StringTradeConfiguration}, {"StringsToBoosters", &R::StringsToBoosters},
    {"StringRecommendationSettings", &R::StringRecommendationSettings},
    {"FeaturedStringsConfiguration", &R::FeaturedStringsConfiguration},
    {"WildcardsConfiguration", &R::WildcardsConfiguration},
    {"DeckRecommendationConfiguration", &R::DeckRecommendationConfiguration},
    {"PurchaseAnyCardWithGemsConfiguration", &R::PurchaseAnyCardWithGemsConfiguration})

namespace configuration {

LARGE_VALUE_MEMBERS(RemoteConfiguration);

// Works in a fixed order: read the members, apply the tags of the two popups, settle the update
// popup's default, then store the payload. If the read throws, no half-filled configuration gets
// out, because the result is a local that is returned at the end. A caller that passes the result
// straight to UpdateRemoteConfiguration, as ShippedConfiguration does, then doesn't reach that
// call.
RemoteConfiguration RemoteConfiguration::FromJson(const json::Value& payload) {
  // A key that the payload leaves out keeps the initializer from the header. With an empty object,
  // TarrowConnectionTimeout stays 10 and EnableTournaments stays true; with
  // {"TarrowConnectionTimeout": 20} just the first changes.
  auto configuration = json::Read<RemoteConfiguration>(payload, {.nullClears = true}, "remote_config");
  // ApplyTags has to find the values from the payload, so both calls come after json::Read. The
  // two popups share one type but are separate objects filled from separate sections, so each
  // needs its own call.
  configuration.ProPassPopupConfiguration.ApplyTags();
  configuration.ProPassContextualPopupConfiguration.ApplyTags();
  // The popup is on by default. If operators write its section, they must enable it explicitly.
  if (const json::Value& update = payload["SoftUpdatePopupConfiguration"];
      update.IsObject() && !update.Contains("Enable"))
    configuration.SoftUpdatePopupConfiguration.Enable = false;
  // Kept whole, including keys that no table entry names. The lines above change the members and
  // not the payload: if the update popup was switched off for lack of an "Enable" key, the text
  // from ToString still shows the section without that key.
  configuration._rawPayload = payload;
  return configuration;
}

// Writes the stored payload and not the current members, so overrides that
// DebugRuntimeConfiguration puts into the members don't appear in the text.
std::string RemoteConfiguration::ToString() const {
  // Null is the state of a configuration that wasn't made from a payload. An object without keys
  // isn't null and goes through json::Write, so an empty payload can be told from the defaults.
  return _rawPayload.IsNull() ? "" : json::Write(_rawPayload);
}

// Compares whole names, with upper and lower case kept apart. With the default list,
// StartupMethodStart gives true, while startupMethodStart and StartupMethod give false. An empty
// list gives false for every name.
bool RemoteConfiguration::IsDeprecatedAnalyticEvent(std::string_view eventName) const {
  return std::ranges::find(DeprecatedAnalyticEvents, eventName) != DeprecatedAnalyticEvents.end();
}

// Maps a type to the switch that governs it, which is either a flag of this struct or one inside
// the event's own section. There is no default label, so a compiler that checks switches over
// enums can report a new member without a case.
bool RemoteConfiguration::EventTypeIsEnabled(MetagameEventType type) const {
  switch (type) {
    // Undefined is an expected value here, so it answers false without an entry in the log.
    case MetagameEventType::Undefined: return false;
    case MetagameEventType::Tournament: return EnableTournaments;
    case MetagameEventType::Bullseye: return EnableBullseye;
    case MetagameEventType::Gacha: return GachaConfiguration.Enabled;
    case MetagameEventType::PopABarrel: return PopABarrelConfiguration.PopABarrelEnabled;
    case MetagameEventType::Blitz: return BlitzConfiguration.Enabled;
    case MetagameEventType::FreeKick: return FreeKickConfiguration.Enabled;
    case MetagameEventType::BossMode: return BossModeConfiguration.Enabled;
    // Leaves the switch rather than returning, so Football goes on to the log line and gives
    // false, whatever FootballConfiguration holds.
    case MetagameEventType::Football: break;
  }
  // Besides Football, numbers that match no member get here. An enum with a fixed underlying type
  // can hold any int32_t, for instance after a cast, so the function must cope with those. The
  // number is logged because such a value has no name.
  logging::Error("Attempting to evaluate that unknown event type: {type}", {static_cast<int32_t>(type)});
  return false;
}

// Asks EventTypeIsEnabled about a fixed list of types and keeps the ones that are on. The result
// is built anew on each call and may be empty.
std::vector<MetagameEventType> RemoteConfiguration::GetEnabledEventTypes() const {
  using enum MetagameEventType;
  std::vector<MetagameEventType> enabled;
  // The order of this list is the order of the result, not that of the enum: with just tournaments
  // and Bullseye on, the result is Bullseye, Tournament. Blitz, Football and Undefined aren't
  // asked about, so a caller who needs to know about Blitz must call EventTypeIsEnabled. No type
  // appears twice here, so the result has no duplicates. Leaving Football out also keeps this call
  // from logging an error each time.
  for (const MetagameEventType type : {Bullseye, Tournament, Gacha, PopABarrel, FreeKick, BossMode})
    if (EventTypeIsEnabled(type)) enabled.push_back(type);
  return enabled;
}

// One of the four flags is enough. With the defaults the answer is true, because
// EnableCustomSoftRatingPopup starts as true; a payload that sets this one to false and doesn't
// mention the others gives false. The answer doesn't tell which kind of popup is on, so callers
// must look at the flags for that.
bool RemoteConfiguration::IsRatingPopupEnabled() const {
  return EnableNativeRatingPopup || EnableNativeSoftRatingPopup || EnableCustomRatingPopup ||
         EnableCustomSoftRatingPopup;
}

}  // namespace configuration
