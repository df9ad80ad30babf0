#pragma once

#include "configuration/performance_settings.h"
#include "configuration/quality_config.h"
#include "engine/core/event.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"
#include "foundation/metrics/firebase_wrapper_configs.h"

namespace configuration {

// After how many popups about a lost connection players can contact support.
struct ConnectionHandlerConfig {
  int32_t MinAttemptsToAllowSupportContact = 5;
  int32_t MinAttemptsToAllowSupportContactOnAssetBundlesError = 0;
};

// Whether accounts are kept in the device's backup, so that a reinstalled game finds them.
struct RecoverBackupConfig {
  bool Enabled = true, RemoveDataIfFeatureIsDisabled = true;
};

// A condition: the event's parameter must have this value, with the same type.
struct EventFilter {
  std::string parameterName;
  json::Value parameterValue;
};

// Achievements of the game centre, which analytics events advance.
struct AchievementsConfiguration {
  struct Instance {
    std::string eventName, scoreParameterName;
    int64_t targetScore = 0;
    std::vector<EventFilter> filters;  // all of them must match
    std::string googlePlayId;          // empty: not on Google Play
  };

  bool androidEnabled = false;
  core::OrderedMap<std::string, Instance> instances;
};

// Links from game centres into the game's menus.
struct ActivitiesConfiguration {
  bool enabled = false;
};

struct GameStatsConfiguration {
  bool enabled = false;
  std::vector<std::string> refreshOn{"MatchFinished"};  // analytics events
};

struct RudaraAdsConfig {
  bool Enable = true;
};

struct GameplayLoggingConfig {
  bool enableLogError = false, enableLogException = false;
};

struct StartupLoadingTimeAnalyticsConfiguration {
  bool enabled = true;
};

struct LiveopsConfig {
  bool useNativeRenderer = true;         // for popups
  std::vector<std::string> gameSchemes;  // links to the maker's other apps, which popups may open
};

struct TrophyRoadRemoteConfig {
  float AnimationSpeedMultiplier = 1;
};

// Operators' switches for programs rather than players, which apply before anybody has logged in:
// content/platform/client-config.json. Ask IClientConfigProvider for a value each time you need it, as it may
// change.
struct ClientConfig {
  foundation::FirebaseWrapperConfigs FirebaseWrapper;
  ConnectionHandlerConfig ConnectionHandler;
  RecoverBackupConfig RecoverBackupConfiguration;
  configuration::AchievementsConfiguration AchievementsConfiguration;
  configuration::ActivitiesConfiguration ActivitiesConfiguration;
  configuration::GameStatsConfiguration GameStatsConfiguration;
  RudaraAdsConfig QelAds;
  GameplayLoggingConfig GameplayLogging;
  StartupLoadingTimeAnalyticsConfiguration StartupLoadingTimeAnalytics;
  configuration::MetagameNetworkingAnalytics MetagameNetworkingAnalytics;
  LiveopsConfig Liveops;
  TrophyRoadRemoteConfig TrophyRoad;
  std::optional<QualityConfig> QelQualitySettings;  // nullopt: see content/resources/QualitySettingsData.json
};

struct ParsedClientConfig {
  ClientConfig Config;
  std::vector<std::string> FailedFields;
};

// Reads section by section. An unreadable section keeps its previous value, a missing one gets its defaults.
ParsedClientConfig ParseClientConfig(const json::Value& scope, const ClientConfig& previous = {});

class IClientConfigProvider {
 public:
  virtual ~IClientConfigProvider() = default;
  virtual const ClientConfig& Config() const = 0;
  virtual bool IsLoaded() const = 0;  // false: Config() has the defaults
  mutable core::Event<> Changed;
};

// For programs without online services.
std::shared_ptr<const IClientConfigProvider> DefaultClientConfig();

}  // namespace configuration
