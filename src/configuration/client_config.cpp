/*
 * Turns the operators' JSON into a ClientConfig one top-level section at a time, so that a section
 * that can't be read doesn't spoil its neighbours. The FIELDS tables pair JSON keys with members
 * and work both ways: ParseClientConfig writes the previous config out as JSON through them and
 * reads the merged result back. Programs with nothing to parse share one provider of the defaults.
 */
#include "configuration/client_config.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"

// The strings are the format's keys: renaming a member leaves the JSON alone, while changing a
// string changes what is read.
FIELDS(foundation::FirebaseWrapperConfigs, {"EnableLogs", &R::EnableLogs},
       {"EnableQuitOnNonFatal", &R::EnableQuitOnNonFatal},
       {"AnalyticsCollectionEnabled", &R::AnalyticsCollectionEnabled})
FIELDS(configuration::ConnectionHandlerConfig,
       {"MinAttemptsToAllowSupportContact", &R::MinAttemptsToAllowSupportContact},
       {"MinAttemptsToAllowSupportContactOnAssetBundlesError",
        &R::MinAttemptsToAllowSupportContactOnAssetBundlesError})
FIELDS(configuration::RecoverBackupConfig, {"Enabled", &R::Enabled},
       {"RemoveDataIfFeatureIsDisabled", &R::RemoveDataIfFeatureIsDisabled})
FIELDS(configuration::EventFilter, {"parameterName", &R::parameterName},
       {"parameterValue", &R::parameterValue})
FIELDS(configuration::AchievementsConfiguration::Instance, {"eventName", &R::eventName},
       {"scoreParameterName", &R::scoreParameterName}, {"targetScore", &R::targetScore},
       {"filters", &R::filters}, {"googlePlayId", &R::googlePlayId})
FIELDS(configuration::AchievementsConfiguration, {"androidEnabled", &R::androidEnabled},
       {"instances", &R::instances})
FIELDS(configuration::ActivitiesConfiguration, {"enabled", &R::enabled})
FIELDS(configuration::GameStatsConfiguration, {"enabled", &R::enabled}, {"refreshOn", &R::refreshOn})
FIELDS(configuration::RudaraAdsConfig, {"Enable", &R::Enable})
FIELDS(configuration::GameplayLoggingConfig, {"enableLogError", &R::enableLogError},
       {"enableLogException", &R::enableLogException})
FIELDS(configuration::StartupLoadingTimeAnalyticsConfiguration, {"enabled", &R::enabled})
FIELDS(configuration::LiveopsConfig, {"useNativeRenderer", &R::useNativeRenderer},
       {"gameSchemes", &R::gameSchemes})
FIELDS(configuration::TrophyRoadRemoteConfig, {"AnimationSpeedMultiplier", &R::AnimationSpeedMultiplier})
FIELDS(configuration::ClientConfig, {"FirebaseWrapper", &R::FirebaseWrapper},
       {"ConnectionHandler", &R::ConnectionHandler},
       {"RecoverBackupConfiguration", &R::RecoverBackupConfiguration},
       {"AchievementsConfiguration", &R::AchievementsConfiguration},
       {"ActivitiesConfiguration", &R::ActivitiesConfiguration},
       {"GameStatsConfiguration", &R::GameStatsConfiguration}, {"QelAds", &R::QelAds},
       {"GameplayLogging", &R::GameplayLogging},
       {"StartupLoadingTimeAnalytics", &R::StartupLoadingTimeAnalytics},
       {"MetagameNetworkingAnalytics", &R::MetagameNetworkingAnalytics}, {"Liveops", &R::Liveops},
       {"TrophyRoad", &R::TrophyRoad}, {"QelQualitySettings", &R::QelQualitySettings})

namespace configuration {

ParsedClientConfig ParseClientConfig(const json::Value& scope, const ClientConfig& previous) {
  ParsedClientConfig parsed;
  // Anything but an object gives plain defaults: previous isn't consulted and FailedFields stays
  // empty.
  if (!scope.IsObject()) return parsed;
  // As JSON, the previous config supplies both the proper spelling of the section names and the
  // values to fall back on.
  const json::Value before = json::From(previous);
  json::Value readable = json::Object();
  for (const json::Member& sent : scope.Members()) {
    const auto isIt = [&](const json::Member& section) {
      return core::EqualsIgnoringCase(section.key, sent.key);
    };
    const auto sections = before.Members();
    const auto section = std::find_if(sections.begin(), sections.end(), isIt);
    // Unknown keys and nulls are passed over without a report, so a section sent as null ends up
    // like a missing one.
    if (section == sections.end() || sent.value.IsNull()) continue;
    try {
      // A trial run whose result is thrown away. Reading one section alone ties an error to that
      // section.
      json::Read<ClientConfig>(json::Object({{section->key, sent.value}}));
      // Stored under the table's spelling, so that "liveops" reaches the final read as "Liveops".
      readable.Set(section->key, sent.value);
    } catch (const core::Error&) {
      parsed.FailedFields.push_back(section->key);
      readable.Set(section->key, section->value);
    }
  }
  // Holds only sections that passed the trial or came from previous.
  parsed.Config = json::Read<ClientConfig>(readable);
  return parsed;
}

namespace {

// The config is const, so a reference from Config() stays valid and unchanged while the provider
// lives.
struct Defaults final : IClientConfigProvider {
  const ClientConfig& Config() const override { return config; }
  bool IsLoaded() const override { return false; }
  const ClientConfig config;
};

}  // namespace

std::shared_ptr<const IClientConfigProvider> DefaultClientConfig() {
  // Built on the first call, then shared by all callers.
  static const auto defaults = std::make_shared<const Defaults>();
  return defaults;
}

}  // namespace configuration
