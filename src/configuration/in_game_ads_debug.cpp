/*
 * Keeps a developer's ad settings in the preferences and lays them over the remote configuration.
 * Load and Store share four keys, and the tours travel as one text joined by spaces, which
 * SetTours splits again. ApplyTo changes the configuration it is handed once, so remote values
 * that arrive later need another call.
 */
#include "configuration/in_game_ads_debug.h"

#include "configuration/remote_configuration.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"

namespace configuration {

using core::Preferences;

static constexpr const char *kDebug = "debug_gadsme", *kOverride = "override_in_game_ads_sdk",
                            *kSdk = "in_game_ads_sdk", *kTours = "in_game_ads_tours";

std::string InGameAdsDebug::GetTours() const { return core::Join(OverrideTours, " "); }

void InGameAdsDebug::SetTours(std::string_view tours) {
  OverrideTours.clear();
  // Empty parts are skipped, so "A  B" with two spaces still gives two tours.
  for (const std::string_view tour : core::Split(tours, ' '))
    if (!tour.empty()) OverrideTours.emplace_back(tour);
}

InGameAdsDebug InGameAdsDebug::Load() {
  InGameAdsDebug stored{.DebugGadsme = Preferences::GetInt(kDebug) == 1,
                        .OverrideInGameAdsSDK = Preferences::GetInt(kOverride) == 1,
                        .OverrideSDK = InGameAdsSdks(Preferences::GetInt(kSdk))};
  stored.SetTours(Preferences::GetText(kTours));
  return stored;
}

void InGameAdsDebug::Store() const {
  Preferences::SetInt(kDebug, DebugGadsme);
  Preferences::SetInt(kOverride, OverrideInGameAdsSDK);
  Preferences::SetInt(kSdk, int32_t(OverrideSDK));
  Preferences::SetText(kTours, GetTours());
  Preferences::Save();
}

void InGameAdsDebug::ApplyTo(RemoteConfiguration& remote) const {
  constexpr int32_t everything = 2;
  // Without the debug flag the operators' log level stays as it is.
  if (DebugGadsme) remote.GadsmeConfiguration.LogLevel = everything;
  if (!OverrideInGameAdsSDK) return;
  configuration::InGameAdsConfiguration& ads = remote.InGameAdsConfiguration;
  // Any choice other than Gadsme replaces the operators' value with an empty one.
  ads.ActiveInGameAdsSDK =
      OverrideSDK == InGameAdsSdks::Gadsme ? std::string(GadsmeConfiguration::InitializableId) : "";
  if (!OverrideTours.empty()) ads.InGameAdsEnabledTours = OverrideTours;
}

}  // namespace configuration
