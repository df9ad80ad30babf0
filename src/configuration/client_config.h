#pragma once

#include "configuration/performance_settings.h"
#include "configuration/quality_config.h"
#include "engine/core/event.h"
#include "engine/core/json.h"
#include "engine/core/ordered_map.h"
#include "foundation/metrics/firebase_wrapper_configs.h"

namespace configuration {

// After how many popups about a lost connection they offer help.
struct ConnectionHandlerConfig {
  int32_t MinAttemptsToAllowSupportContact = 5;
  int32_t MinAttemptsToAllowSupportContactOnAssetBundlesError = 0;
};

// Whether accounts are kept in the device's backup, so that a game installed anew finds them.
struct RecoverBackupConfig {
  bool Enabled = true, RemoveDataIfFeatureIsDisabled = true;
};

// An event's parameter that must have this value, of the same kind too.
struct EventFilter {
  std::string parameterName;
  json::Value parameterValue;
};

// Achievements of the game centre, which events of analytics bring forward.
struct AchievementsConfiguration {
  struct Instance {
    std::string eventName, scoreParameterName;
    int64_t targetScore = 0;
    std::vector<EventFilter> filters;  // all of them hold
    std::string googlePlayId;          // empty: not there
  };

  bool androidEnabled = false;
  core::OrderedMap<std::string, Instance> instances;
};

// Links of game centres into the menus.
struct ActivitiesConfiguration {
  bool enabled = false;
};

struct GameStatsConfiguration {
  bool enabled = false;
  std::vector<std::string> refreshOn{"MatchFinished"};  // events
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
  bool useNativeRenderer = true;         // of popups
  std::vector<std::string> gameSchemes;  // of the maker's other apps: popups may lead there
};

struct TrophyRoadRemoteConfig {
  float AnimationSpeedMultiplier = 1;
};

// What operators switch for programs rather than players, before anybody has logged in:
// content/platform/client-config.json. Whoever needs a value asks IClientConfigProvider for it then.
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
  std::optional<QualityConfig> QelQualitySettings;  // none: content/resources/QualitySettingsData.json holds
};

struct ParsedClientConfig {
  ClientConfig Config;
  std::vector<std::string> FailedFields;
};

// Section by section: one that can't be read stays as it was, one that is missing gets its defaults.
ParsedClientConfig ParseClientConfig(const json::Value& scope, const ClientConfig& previous = {});

class IClientConfigProvider {
 public:
  virtual ~IClientConfigProvider() = default;
  virtual const ClientConfig& Config() const = 0;
  virtual bool IsLoaded() const = 0;  // else these are the defaults
  mutable core::Event<> Changed;
};

// For programs without online services.
std::shared_ptr<const IClientConfigProvider> DefaultClientConfig();

}  // namespace configuration
