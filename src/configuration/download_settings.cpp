/*
 * Ties the download, ping, sign-in and notification settings to their JSON keys and holds the few
 * methods that do more than store a value. The last known state of Google sign-in lives in the
 * device's preferences, apart from the JSON, so it can be asked for without a config at hand. The
 * weights of the loading bar don't come from JSON either: the constructor turns the player's test
 * group into one flag, and that flag later picks the column of the weight table.
 */
#include "configuration/download_settings.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/preferences.h"

// The tables name members one by one, so a new setting needs an entry here as well as a member in
// its struct. Tables of nested types stand ahead of those of the types that contain them.
FIELDS(configuration::AssetBundleConfiguration, {"CRCCheckEnabled", &R::CRCCheckEnabled})
FIELDS(configuration::BundleDownloadQueueConfiguration, {"Enabled", &R::Enabled},
       {"MaxConcurrentDownload", &R::MaxConcurrentDownload}, {"MaxRetries", &R::MaxRetries},
       {"EnableDownloadLogs", &R::EnableDownloadLogs})
FIELDS(configuration::BackgroundDownloadQueueConfiguration, {"Enabled", &R::Enabled},
       {"BundlesAndTagsToDownload", &R::BundlesAndTagsToDownload}, {"BagsFallback", &R::BagsFallback},
       {"LogEnabled", &R::LogEnabled}, {"ArenaFallback", &R::ArenaFallback},
       {"TowerOfFortuneFallback", &R::TowerOfFortuneFallback}, {"EventsFallback", &R::EventsFallback},
       {"ClubSlamFallback", &R::ClubSlamFallback})
FIELDS(configuration::DeleteBundlesConfiguration, {"DeleteUnusedBundles", &R::DeleteUnusedBundles},
       {"DaysToDelete", &R::DaysToDelete}, {"DeleteDeprecatedBundles", &R::DeleteDeprecatedBundles},
       {"UseNewCacheName", &R::UseNewCacheName}, {"DeleteOldVersions", &R::DeleteOldVersions},
       {"DeletedDeprecatedBundlesCacheKey", &R::DeletedDeprecatedBundlesCacheKey})
FIELDS(configuration::NonPopupDownloads, {"TrophyRoadDownload", &R::TrophyRoadDownload})
FIELDS(configuration::AssetBundleVariant, {"Priority", &R::Priority}, {"Name", &R::Name})
FIELDS(configuration::AssetBundleVariantSegmentation, {"MinTour", &R::MinTour}, {"MaxTour", &R::MaxTour},
       {"RequiresShopUnlocked", &R::RequiresShopUnlocked}, {"Variants", &R::Variants})
FIELDS(configuration::CustomizationAssetsConfiguration, {"SegmentationMap", &R::SegmentationMap})
FIELDS(configuration::TourAssetsOverride, {"AssetName", &R::AssetName}, {"TourID", &R::TourID})
FIELDS(configuration::TourAssetsOverrideConfiguration, {"TourAssetsOverride", &R::TourAssetsOverride})
FIELDS(configuration::ArenaVideoConfiguration, {"RemoteVideosABGroupName", &R::RemoteVideosABGroupName},
       {"CacheVideo", &R::CacheVideo})
FIELDS(configuration::MainHubConfiguration, {"MenuArenaOverrideId", &R::MenuArenaOverrideId})
FIELDS(configuration::LoadingTrackerConfiguration, {"TrackLoadingStart", &R::TrackLoadingStart},
       {"TrackLoadingFinish", &R::TrackLoadingFinish})
FIELDS(configuration::GameLoaderDebugConfiguration, {"EnableTaskStartedLogs", &R::EnableTaskStartedLogs},
       {"EnableTaskDoneLogs", &R::EnableTaskDoneLogs})
FIELDS(configuration::PingConfiguration, {"PingTTL", &R::PingTTL}, {"PingBackOffDelay", &R::PingBackOffDelay},
       {"PingBackOffMaxDelay", &R::PingBackOffMaxDelay}, {"MaxRetries", &R::MaxRetries},
       {"LogsEnabled", &R::LogsEnabled}, {"ProblematicHosts", &R::ProblematicHosts},
       {"ResilientClientEnabled", &R::ResilientClientEnabled}, {"PingTimeout", &R::PingTimeout},
       {"PingRoundTimeout", &R::PingRoundTimeout}, {"PingConnectionTimeout", &R::PingConnectionTimeout},
       {"KeepPingingAfterMaxRetries", &R::KeepPingingAfterMaxRetries}, {"PingOnResume", &R::PingOnResume},
       {"PingOnResumeMinInterval", &R::PingOnResumeMinInterval}, {"PersistedPingsTTL", &R::PersistedPingsTTL})
FIELDS(configuration::GoogleSignInConfiguration, {"Enabled", &R::Enabled})
FIELDS(configuration::SoftUpdatePopupConfiguration, {"Enable", &R::Enable})
FIELDS(configuration::NotificationConfiguration, {"OnboardingEnabled", &R::OnboardingEnabled},
       {"FreeBagReadyEnabled", &R::FreeBagReadyEnabled}, {"VictoryBagEnabled", &R::VictoryBagEnabled},
       {"BagUnlockedEnabled", &R::BagUnlockedEnabled}, {"ForgotToCollectEnabled", &R::ForgotToCollectEnabled},
       {"ForgotToStartUnlockingEnabled", &R::ForgotToStartUnlockingEnabled},
       {"TournamentEnrollEndingEnabled", &R::TournamentEnrollEndingEnabled},
       {"TournamentRoundEndingEnabled", &R::TournamentRoundEndingEnabled},
       {"TournamentEndedEnabled", &R::TournamentEndedEnabled}, {"LeagueEndedEnabled", &R::LeagueEndedEnabled},
       {"SeasonStartedEnabled", &R::SeasonStartedEnabled}, {"SeasonEndingEnabled", &R::SeasonEndingEnabled},
       {"QuestResetEnabled", &R::QuestResetEnabled}, {"QuestEndingEnabled", &R::QuestEndingEnabled},
       {"QuestAlmostCompletedEnabled", &R::QuestAlmostCompletedEnabled},
       {"ShopUpdatedEnabled", &R::ShopUpdatedEnabled},
       {"ForgotToCheckShopEnabled", &R::ForgotToCheckShopEnabled},
       {"OfferExpiringEnabled", &R::OfferExpiringEnabled}, {"ImageEnabled", &R::ImageEnabled})
FIELDS(configuration::NotificationImagesConfiguration, {"freeBagImageURL", &R::freeBagImageURL},
       {"leagueEndedImageURL", &R::leagueEndedImageURL}, {"newQuestsImageURL", &R::newQuestsImageURL},
       {"newSeasonImageURL", &R::newSeasonImageURL},
       {"questsUncompletedImageURL", &R::questsUncompletedImageURL},
       {"seasonEndingImageURL", &R::seasonEndingImageURL}, {"tutorialImageURL", &R::tutorialImageURL})

namespace configuration {

// Devices have values stored under this key. Under another name, the earlier ones would no longer
// be found.
constexpr const char* kLastKnownEnabled = "GoogleSignInLastKnownEnabled";

// Only a stored 1 counts as enabled; every other number counts as off. The Enabled member plays no
// part, so the two can differ until SaveLastKnownEnabled is called with the newer value.
bool GoogleSignInConfiguration::LastKnownEnabled() {
  return core::Preferences::GetInt(kLastKnownEnabled) == 1;
}

void GoogleSignInConfiguration::SaveLastKnownEnabled(bool enabled) {
  // The bool becomes 1 or 0, which fits the comparison with 1 in LastKnownEnabled.
  core::Preferences::SetInt(kLastKnownEnabled, enabled);
  // Comes after SetInt so that the save includes the new value.
  core::Preferences::Save();
}

// An empty optional never equals a value, so players outside the test are treated like the
// ControlGroup and get the old calibration.
LoadProgressConfiguration::LoadProgressConfiguration(std::optional<LoadingScreenTest> test)
    : _isNewCalibration(test == LoadingScreenTest::ExistentLoadingBarWithNewCalibration) {}

// Finds the key's row and takes one of its two numbers, depending on the flag from the
// constructor. For example, "initialize_game" gives 25 with the new calibration and 1 without it,
// while "config_progress" gives 1 and 5.
int32_t LoadProgressConfiguration::GetLoadProgressWeight(std::string_view key) const {
  struct Weight {
    std::string_view key;
    int32_t newly, otherwise;
  };
  // The columns add up to 37 and 19 and not to a common total, so a weight means something only
  // beside others of its own column. Over all seven rows, initialize_game takes 25 of 37, about
  // two thirds, in the first column, but 1 of 19 in the second.
  constexpr Weight weights[] = {{kLoadProgressRemoteLocalization, 1, 3},
                                {kLoadProgressConnect, 2, 3},
                                {kLoadProgressConfig, 1, 5},
                                {kLoadProgressMetagame, 5, 1},
                                {kLoadProgressEssentialDownload, 2, 5},
                                {kLoadProgressInitializeGame, 25, 1},
                                {kFinishLoadProgress, 1, 1}};
  // The projection compares the text of the keys, exactly and with case, so callers may pass any
  // string and not just the header's constants.
  const auto weight = std::ranges::find(weights, key, &Weight::key);
  if (weight != std::end(weights)) return _isNewCalibration ? weight->newly : weight->otherwise;
  logging::Error("Load Progress does not have a weight defined: {key}", {key});
  // An unknown key is reported but doesn't stop the start: it counts as much as
  // finish_load_progress, the lightest weight in the table.
  return 1;
}

}  // namespace configuration
