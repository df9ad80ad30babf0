/*
 * Declares the settings that operators control and the defaults that hold until a payload says
 * otherwise. FromJson starts from these defaults and overwrites what the payload names. The
 * settings are public members, so other code reads them directly and the debug configuration can
 * overwrite them in place. The methods derive their answers from the members at the time of the
 * call, apart from ToString, which goes by the private payload. A new setting needs a member here
 * and an entry in the field table of the .cpp file.
 */
#pragma once

#include "configuration/ads_settings.h"
#include "configuration/card_settings.h"
#include "configuration/download_settings.h"
#include "configuration/event_settings.h"
#include "configuration/haptics_settings.h"
#include "configuration/performance_settings.h"
#include "configuration/progression_settings.h"
#include "configuration/quality_settings.h"
#include "configuration/shop_settings.h"
#include "configuration/sound_settings.h"
#include "engine/core/json.h"
#include "engine/core/large_value.h"
#include "engine/core/ordered_map.h"

namespace configuration {

// A new member needs a case in RemoteConfiguration::EventTypeIsEnabled, and a place in the list of
// GetEnabledEventTypes if it should be reported there. That list has its own order, so the order
// here doesn't decide it.
ENUM(MetagameEventType, int32_t, Undefined, Tournament, Bullseye, Gacha, PopABarrel, Blitz, Football,
     FreeKick, BossMode)

// The range in which players can set their swipe sensitivity, as differences from the usual 1.
struct SwipeCalibrationConfiguration {
  bool Enabled = true;
  // With these defaults a player can go from 1 - 0.5 = 0.5 to 1 + 0.5 = 1.5 and starts at 1 + 0 =
  // 1.
  float MinRange = -0.5f, MaxRange = 0.5f, DefaultValue = 0;
};

// What operators set for every player: content/metagame/remote_config.json, which comes with each login. What
// it doesn't name has these defaults.
struct RemoteConfiguration : HapticsConfiguration {
  LARGE_VALUE(RemoteConfiguration);

  // Connection
  int32_t TarrowConnectionTimeout = 10, TarrowConnectionRetries = 0;
  // Every name in such a list carries its own initializer, because one initializer doesn't cover
  // its neighbours. A flag added without one could hold an indeterminate value whenever the
  // payload doesn't mention it.
  bool EnableRestartOnErrors = true, EnableRestartOnForceDisconnect = true,
       EnableHoldRequestsWhileReconnecting = false, EnableSilentMetagameReconnection = true;
  // With the defaults, 30 seconds in the background are past the healthcheck threshold of 5 but
  // short of the disconnection threshold of 60.
  int32_t MetagameForceDisconnectionThreshold = 60,
          MetagameHealthcheckThreshold = 5;  // both: seconds in the background
  bool EnableMetagameHealthcheck = true;
  float MetagameHealthcheckPeriod = 10, MaxMetagameLagToleranceForWifiPopup = 1.5f;
  bool EnableForceDisconnectOnBackground = false, EnableDisposeOnQuit = true,
       AsyncMetagameRegionClient = false, EnableCustomRegions = false;
  // The type is written with its namespace because the member has the same name. Without the
  // prefix, the name would mean the type at first and the member afterwards, which C++ doesn't
  // allow within a class. Members named differently from their type, such as
  // BackgroundDownloadQueue, do without it.
  configuration::PingConfiguration PingConfiguration;

  // The program
  bool EnableItemsConfigRefresh = false;
  int32_t ApplicationLogLevel = 4;
  bool LogAnalyticsOnObservability = false, EnableAndroidVulkan = true, EnableGamepad = true;
  float LoadingForceCompletionTime = 0.5f;
  configuration::LumettaConfiguration LumettaConfiguration;
  configuration::GameLoaderDebugConfiguration GameLoaderDebugConfiguration;
  configuration::LoadingTrackerConfiguration LoadingTrackerConfiguration;
  // IsDeprecatedAnalyticEvent looks for exact matches in this list, so a name must be spelled here
  // just as callers pass it.
  std::vector<std::string> DeprecatedAnalyticEvents{"StartupMethodStart", "StartupMethodEnd"};
  bool UseNewManualFirebaseEventsSuffix = true, ManualFirebaseEvents = false,
       NewRevenueTrackerEnabled = false, DisableFbPurchaseLog = false;
  configuration::GoogleSignInConfiguration GoogleSignInConfiguration;
  // There are three outcomes. Without this section in the payload, Enable stays true as set here;
  // with a section that lacks "Enable", FromJson makes it false; otherwise the section's own value
  // counts.
  configuration::SoftUpdatePopupConfiguration SoftUpdatePopupConfiguration{.Enable = true};

  // Downloads
  configuration::DeleteBundlesConfiguration DeleteBundlesConfiguration;
  configuration::AssetBundleConfiguration AssetBundleConfiguration;
  configuration::BundleDownloadQueueConfiguration BundleDownloadQueueConfiguration;
  BackgroundDownloadQueueConfiguration BackgroundDownloadQueue;
  configuration::NonPopupDownloads NonPopupDownloads;
  // UpdateRemoteConfiguration passes this section to CustomizationAssetsUpdated whenever a new
  // configuration is put in place.
  configuration::CustomizationAssetsConfiguration CustomizationAssetsConfiguration;
  configuration::TourAssetsOverrideConfiguration TourAssetsOverrideConfiguration;
  ArenaVideoConfiguration ArenaVideoSettings;
  MainHubConfiguration MainHub;
  NotificationConfiguration Notification;
  configuration::NotificationImagesConfiguration NotificationImagesConfiguration;

  // Picture and sound
  QualityConfiguration QualitySettings;
  configuration::ShaderWarmupConfiguration ShaderWarmupConfiguration;
  // Same type as the member above, but with a budget of 8000 ms, which is 8 seconds. The fields
  // not named in the braces keep the type's own defaults.
  configuration::ShaderWarmupConfiguration TutorialShaderWarmupConfiguration{.WarmupTimeBudgetMs = 8000};
  configuration::UIDragConfiguration UIDragConfiguration;
  configuration::UpdateFrequencyConfiguration UpdateFrequencyConfiguration;
  float ScreenDpiReferenceValue = 326, ScreenDpiDefaultValue = 460;
  configuration::SoundConfiguration SoundConfiguration;

  // Matches
  bool EnableStrokeTypeIndicator = true;
  // The default is the largest int32_t, a number that no tour reaches, so the indicator isn't
  // disabled anywhere. With 5, it would stay on by default up to tour 4.
  int32_t DisableDefaultStrokeTypeIndicatorAtTour = INT32_MAX;  // from this tour on, players must enable it
  bool DisableStrongShotTutorial = false;
  float TimeToAllowCancelMatchmaking = 3;
  int32_t VibrateOnMatchFoundAfterElapsedTime = 5, GameplayLatencySamplingPeriod = 1000;
  SwipeCalibrationConfiguration SwipeCalibration;
  configuration::SwipeAssistConfiguration SwipeAssistConfiguration;
  configuration::MatchmakingConfiguration MatchmakingConfiguration;
  configuration::MatchmakingScreenConfiguration MatchmakingScreenConfiguration;
  MatchmakingStringFilterConfiguration MatchmakingStringFilter;
  ForcedBotMatchesConfiguration ForcedBotMatches;
  bool EnableFriendMatch = true;
  configuration::FriendlyMatchConfiguration FriendlyMatchConfiguration;
  bool EnableFriendlyMatchTourSelection = true;
  configuration::TutorialConfiguration TutorialConfiguration;
  configuration::TutorialBasicAnimationTestConfiguration TutorialBasicAnimationTestConfiguration;
  DualCharacterEffectConfiguration DualCharacterEffect;
  configuration::SignatureMovesConfiguration SignatureMovesConfiguration;
  configuration::BoostersConfiguration BoostersConfiguration;

  // Events
  bool EnableBullseye = true;
  // The section ids are text although they consist of digits: as numbers they would be too large
  // for the int32_t used for whole numbers in this struct.
  std::string BullseyeFaqSectionId = "12709501728785", BullseyeCurrencyType = "iap";
  configuration::SuperBullseyeConfiguration SuperBullseyeConfiguration;
  // EnableTournaments decides what EventTypeIsEnabled says about tournaments. In a
  // DebugRuntimeConfiguration the developer's switch replaces the operators' value, even if the
  // developer never set it.
  bool EnableTournaments = true, EnableMainMenuTournamentsPlayButton = false,
       EnableTournamentRankUpAnimation = false;
  int32_t TournamentEventPopupMinTour = 3;
  std::string TournamentFaqSectionId = "12709674116625";
  configuration::TournamentConfiguration TournamentConfiguration;
  configuration::TournamentGroupConfiguration TournamentGroupConfiguration;
  TournamentLeagueRecommendationConfiguration TournamentLeagueRecommendation;
  configuration::GachaConfiguration GachaConfiguration;
  configuration::PopABarrelConfiguration PopABarrelConfiguration;
  configuration::BlitzConfiguration BlitzConfiguration;
  configuration::FreeKickConfiguration FreeKickConfiguration;
  configuration::BossModeConfiguration BossModeConfiguration;
  configuration::FootballConfiguration FootballConfiguration;
  configuration::TowerOfFortuneConfiguration TowerOfFortuneConfiguration;
  configuration::TicketsRefactorConfiguration TicketsRefactorConfiguration;
  bool SeasonTokensEnabled = false;
  configuration::CommunityEventsConfiguration CommunityEventsConfiguration;
  configuration::MainMenuPlayButtonConfiguration MainMenuPlayButtonConfiguration;
  configuration::LiveopsSDKConfiguration LiveopsSDKConfiguration;
  configuration::LiveopsToolsConfiguration LiveopsToolsConfiguration;
  configuration::PlayerJourneyConfiguration PlayerJourneyConfiguration;
  RemoteActionsConfiguration QelRemoteActions;
  bool EnableLiveopsPopupOffers = false;

  // Progress
  configuration::GrandTourConfiguration GrandTourConfiguration;
  configuration::TrophyRoadConfiguration TrophyRoadConfiguration;
  configuration::TrophiesPerChampionConfiguration TrophiesPerChampionConfiguration;
  configuration::TourMechanicConfiguration TourMechanicConfiguration;
  configuration::QuestConfiguration QuestConfiguration;
  bool EnableQuestNavigation = false;
  configuration::ReengagementConfiguration ReengagementConfiguration;
  configuration::LeaguePointsConfiguration LeaguePointsConfiguration;
  configuration::LeagueRankUpAnimationRemoteConfig LeagueRankUpAnimationRemoteConfig;
  configuration::LeaderboardConfiguration LeaderboardConfiguration;
  configuration::PlayerTitlesConfiguration PlayerTitlesConfiguration;
  ChampionBadgeRemoteConfiguration ChampionBadge;
  RatingRemoteConfiguration Rating;
  RatingConfiguration RatingConfig;
  // Just the last of these is on by default, which is enough for IsRatingPopupEnabled to return
  // true.
  bool EnableNativeRatingPopup = false, EnableNativeSoftRatingPopup = false, EnableCustomRatingPopup = false,
       EnableCustomSoftRatingPopup = true;

  // Clubs, friends, support
  bool EnableClubCheerUpBag = true, EnableClubShareReplay = true;
  ClubMaxTrophiesConfiguration ClubMaxTrophiesSettings;
  ClubsAdvancedSearchConfiguration ClubsAdvancedSearch;
  configuration::ClubInvitationConfiguration ClubInvitationConfiguration;
  configuration::ClubInviteLinkConfiguration ClubInviteLinkConfiguration;
  bool EnableMainMenuInviteFriends = true, EnableCrossPromo = false, EnableRedemptionCode = false,
       EnableCustomerSupport = true, EnableInboxNews = true, EnableInboxClaims = true, EnableMailbox = true;
  std::vector<std::string> MailboxInboxMailTypes{"claim:resource", "claim:message"},
      MailboxInboxEventTypes{"Community"};

  // Ads
  configuration::AdsConfiguration AdsConfiguration;
  // The order of the entries carries meaning: a player whom the second and third entries include
  // gets the second. A container that sorts by key would change who gets what.
  core::OrderedMap<std::string, configuration::PromotionalVideoSegmentation>
      PromotionalVideoSegmentation;  // the first one that includes the player applies
  configuration::AdsPackConfiguration AdsPackConfiguration;
  InterstitialAdsConfiguration InterstitialAds;
  EndMatchAdsRemoteConfiguration EndMatchAdsConfigs;
  BagsSpeedUpRemoteConfiguration BagsSpeedUp;
  RudaraAdsForPayingPlayers AdsForPayingPlayers;
  configuration::PlayerTags PlayerTags;
  configuration::InGameAdsConfiguration InGameAdsConfiguration;
  configuration::GadsmeConfiguration GadsmeConfiguration;
  configuration::OfferwallConfiguration OfferwallConfiguration;
  bool EnableFreeStringsVideoReward = true, EnableFreeCoinsVideoReward = true, EnableWidgetFreeReward = false;
  int32_t MinMatchesToShowAds = 1;  // negative: never

  // Shop and offers
  int32_t MinimumMatchesToShowRemoteOffers = 1, MinimumMatchesToShowAutomaticPopupOffers = 0;
  configuration::OfferViewConfiguration OfferViewConfiguration;
  // Its Group is text, which DebugRuntimeConfiguration can replace with the name of a
  // DiscountType.
  OfferDiscountConfiguration OfferDiscount;
  bool EnableOffersRevamp = false, EnableDetailedOffers = false;
  configuration::BlackFridayPopupConfiguration BlackFridayPopupConfiguration;
  configuration::ExternalStoreConfiguration ExternalStoreConfiguration;
  configuration::RollingOfferConfiguration RollingOfferConfiguration;
  configuration::DailyDealsConfiguration DailyDealsConfiguration;
  configuration::StringProgressiveDiscount StringProgressiveDiscount;
  configuration::CurrencyProgressiveDiscount CurrencyProgressiveDiscount;
  PiggyBankRemoteConfiguration PiggyBank;
  CoinsPiggyBankRemoteConfiguration CoinsPiggyBank;
  PremiumRemoteConfiguration Premium;
  // FromJson calls ApplyTags on both. Another popup of this type would need the same call there,
  // after the members are read.
  configuration::ProPassPopupConfiguration ProPassPopupConfiguration, ProPassContextualPopupConfiguration;
  bool NewBattlePassPopupRevampEnabled = false;
  std::string BattlePassUILayout = "Classic";
  configuration::OutOfCurrencyOfferConfiguration OutOfCurrencyOfferConfiguration;
  configuration::PlayerStoreOrdering PlayerStoreOrdering;
  configuration::StoreScrollingConfiguration StoreScrollingConfiguration;
  configuration::CustomLocalizationKeys CustomLocalizationKeys;

  // Home
  FreeGameDayPopupConfiguration CustomPopupConfig;
  // A std::map goes through its entries in the order of their keys, so unlike in
  // PromotionalVideoSegmentation the order in the payload has no effect.
  std::map<std::string, CustomOneTimePopupConfiguration> CustomOneTimePopupConfigurations;
  configuration::WhatsNewNotificationConfiguration WhatsNewNotificationConfiguration;
  configuration::MainMenuWidgets MainMenuWidgets;
  configuration::MainHubPresenterConfiguration MainHubPresenterConfiguration;
  bool PanningMainHubCameraEnabled = false, EnableFullBagsPopup = true, EnableConsumablePopupRevamp = false;

  // Cards, strings and boosters
  bool EnableSkins = true, EnableFavoriteStrings = true, ShowStringSkillsInConsumableCard = false;
  // With the default of 10, a player who has 9 is below the threshold and one who has 10 isn't.
  int32_t NylonStringsThreshold = 10, TotalStringsThreshold = 10;  // with fewer, players are offered some
  configuration::UnlimitedNylonStringsConfiguration UnlimitedNylonStringsConfiguration;
  configuration::StringTradeConfiguration StringTradeConfiguration;
  configuration::StringsToBoosters StringsToBoosters;
  StringRecommendationRemoteConfig StringRecommendationSettings;
  configuration::FeaturedStringsConfiguration FeaturedStringsConfiguration;
  Wildcards WildcardsConfiguration;
  configuration::DeckRecommendationConfiguration DeckRecommendationConfiguration;
  configuration::PurchaseAnyCardWithGemsConfiguration PurchaseAnyCardWithGemsConfiguration;

  // Throws core::Error if anything in it can't be read.
  static RemoteConfiguration FromJson(const json::Value& payload);
  std::string ToString() const;  // as received; empty if these are the defaults

  bool IsDeprecatedAnalyticEvent(std::string_view eventName) const;
  // Gives false for Undefined, and also for a value it has no answer for, which it logs as an
  // error. Developer overrides of the flags count at once, because nothing is cached.
  bool EventTypeIsEnabled(MetagameEventType type) const;
  std::vector<MetagameEventType> GetEnabledEventTypes() const;
  bool IsRatingPopupEnabled() const;

 private:
  // Stays null until FromJson fills it, and that is how ToString recognizes the defaults. It is
  // private so that it can't drift from what was received, while the settings themselves may be
  // changed from outside.
  json::Value _rawPayload;
};

}  // namespace configuration
