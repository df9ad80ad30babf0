/*
 * Holds the settings for fetching, replacing and deleting asset bundles, for pinging servers, and
 * for sign-in, notifications and the loading bar. Nearly all are plain structs whose initialisers
 * are the defaults. Where a raw value needs another switch or a lower limit, a small method
 * combines them, and callers should ask that method rather than the field.
 * LoadProgressConfiguration differs: it is built from a test group and keeps the outcome private.
 */
#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/ordered_map.h"

namespace configuration {

struct AssetBundleConfiguration {
  bool CRCCheckEnabled = true;
};
struct BundleDownloadQueueConfiguration {
  bool Enabled = false;
  int32_t MaxConcurrentDownload = 5, MaxRetries = 3;
  bool EnableDownloadLogs = false;
};

// What is downloaded in the background, and where a substitute may be shown until the download is complete.
struct BackgroundDownloadQueueConfiguration {
  bool Enabled = false;
  std::vector<std::string> BundlesAndTagsToDownload;
  bool BagsFallback = false, LogEnabled = false, ArenaFallback = false, TowerOfFortuneFallback = false,
       EventsFallback = false, ClubSlamFallback = false;

  // A substitute counts only while the queue itself is on: ArenaFallback true with Enabled false
  // gives false. TowerOfFortuneFallback, EventsFallback and ClubSlamFallback have no such method,
  // so reading them directly leaves Enabled out.
  bool ArenaFallbackEnabled() const { return ArenaFallback && Enabled; }
  bool BagFallbackEnabled() const { return BagsFallback && Enabled; }
};

struct DeleteBundlesConfiguration {
  bool DeleteUnusedBundles = false;
  // The default is millions of years, so no bundle gets that old. Widen it before converting to
  // hours or seconds, as the product doesn't fit in 32 bits.
  int32_t DaysToDelete = INT32_MAX;
  bool DeleteDeprecatedBundles = false, UseNewCacheName = false, DeleteOldVersions = false;
  std::string DeletedDeprecatedBundlesCacheKey = "_DEPRECATED_BUNDLES";
};

struct NonPopupDownloads {
  bool TrophyRoadDownload = false;
};

// Other variants of bundles for some of the players.
struct AssetBundleVariant {
  int32_t Priority = 0;
  std::string Name;
};
struct AssetBundleVariantSegmentation {
  int32_t MinTour = 1, MaxTour = 9;
  bool RequiresShopUnlocked = true;
  std::vector<AssetBundleVariant> Variants;
};
struct CustomizationAssetsConfiguration {
  // Position settles overlaps: a segment for tours 1 to 9 ahead of one for 3 to 5 hides the second
  // from players who fit both.
  core::OrderedMap<std::string, AssetBundleVariantSegmentation> SegmentationMap;  // the first match applies
};

struct TourAssetsOverride {
  std::string AssetName, TourID;
};
struct TourAssetsOverrideConfiguration {
  // The member bears the name of its type, so the type has to be qualified to keep the two apart.
  std::vector<configuration::TourAssetsOverride> TourAssetsOverride;
};

// Which video the arenas' screens show, and whether players keep a copy of it.
struct ArenaVideoConfiguration {
  std::string RemoteVideosABGroupName = "default";  // empty: none
  bool CacheVideo = false;
};
struct MainHubConfiguration {
  std::string MenuArenaOverrideId;
};

struct LoadingTrackerConfiguration {
  bool TrackLoadingStart = false, TrackLoadingFinish = false;
};
struct GameLoaderDebugConfiguration {
  bool EnableTaskStartedLogs = false, EnableTaskDoneLogs = false;
};

// How the regions' servers are pinged; times in seconds.
struct PingConfiguration {
  float PingTTL = 1200, PingBackOffDelay = 2, PingBackOffMaxDelay = 12;
  int32_t MaxRetries = 3;
  bool LogsEnabled = false;
  std::vector<std::string> ProblematicHosts;
  bool ResilientClientEnabled = false;
  float PingTimeout = 5, PingRoundTimeout = 60, PingConnectionTimeout = 15;
  bool KeepPingingAfterMaxRetries = true, PingOnResume = false;
  float PingOnResumeMinInterval = 30;
  float PersistedPingsTTL = 0;  // how old results of an earlier run may be; 0: they don't count

  // Zero and negative values mean the default, not an endless or instant timeout: 0 gives 5, while
  // 0.5 stays 0.5. The 5 repeats the initialiser above, so change both together.
  float EffectivePingTimeout() const { return PingTimeout > 0 ? PingTimeout : 5; }
  // The same rule with 60. PingConnectionTimeout has no such guard and is read as it stands.
  float EffectivePingRoundTimeout() const { return PingRoundTimeout > 0 ? PingRoundTimeout : 60; }
};

struct GoogleSignInConfiguration {
  bool Enabled = false;

  static bool LastKnownEnabled();  // as of the last login
  static void SaveLastKnownEnabled(bool enabled);
};
struct SoftUpdatePopupConfiguration {
  bool Enable = false;
};

struct NotificationConfiguration {
  bool OnboardingEnabled = true, FreeBagReadyEnabled = true, VictoryBagEnabled = true,
       BagUnlockedEnabled = true, ForgotToCollectEnabled = true, ForgotToStartUnlockingEnabled = true,
       TournamentEnrollEndingEnabled = true, TournamentRoundEndingEnabled = true,
       TournamentEndedEnabled = true, LeagueEndedEnabled = true, SeasonStartedEnabled = true,
       SeasonEndingEnabled = true, QuestResetEnabled = true, QuestEndingEnabled = true,
       QuestAlmostCompletedEnabled = true, ShopUpdatedEnabled = true, ForgotToCheckShopEnabled = true,
       OfferExpiringEnabled = true;
  // Unlike the kinds of notification above, which are on unless switched off, pictures have to be
  // switched on.
  bool ImageEnabled = false;
};
struct NotificationImagesConfiguration {  // web addresses, or files in content/notifications
  // All the defaults are bare file names, so none of them needs a web address.
  std::string freeBagImageURL = "free_bag.png", leagueEndedImageURL = "league_ended.png",
              newQuestsImageURL = "new_quests.png", newSeasonImageURL = "new_season.png",
              questsUncompletedImageURL = "quests_uncompleted.png",
              seasonEndingImageURL = "season_ending.png", tutorialImageURL = "tutorial.png";
};

ENUM(LoadingScreenTest, int32_t, ControlGroup, ExistentLoadingBarWithNewCalibration)

// How much of the loading bar each part of a start takes.
struct LoadProgressConfiguration {
  // There is no default constructor, so whoever creates this must say which test group applies, if
  // only with nullopt.
  explicit LoadProgressConfiguration(std::optional<LoadingScreenTest> test);

  // Each key needs a row in the table of GetLoadProgressWeight; one without a row is logged as an
  // error and weighs 1.
  static constexpr std::string_view kLoadProgressRemoteLocalization = "remote_localization_progress",
                                    kLoadProgressConnect = "connect_progress",
                                    kLoadProgressConfig = "config_progress",
                                    kLoadProgressMetagame = "load_metagame_progress",
                                    kLoadProgressEssentialDownload = "essentials_download",
                                    kLoadProgressInitializeGame = "initialize_game",
                                    kFinishLoadProgress = "finish_load_progress";
  float MinCurrentProgress = 0.5f, MaxAuxProgress = 0.1f;

  int32_t GetLoadProgressWeight(std::string_view key) const;

 private:
  // Set by the constructor alone, so one object answers from the same column throughout.
  bool _isNewCalibration;
};

}  // namespace configuration
