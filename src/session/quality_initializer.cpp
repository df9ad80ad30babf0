/*
 * Classifies the device into a quality level, then sets blurs, resolution and frame rate from the
 * device's tier or, without tiers, from simpler fallback values. The preferences are the shared
 * state: a stored value wins over the configured one until ClearSettingsCache drops it. The tier's
 * name and two version numbers, stored beside the settings, decide when that happens.
 */
#include "session/quality_initializer.h"

#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/core/text.h"
#include "foundation/client/device_quality.h"
#include "foundation/client/frame_rate_wrapper.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/client/resolution_wrapper.h"
#include "foundation/client/session_cache.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace session {

using configuration::DeviceTierQualityConfiguration;
using core::Preferences;
using foundation::BlurSettings;
using foundation::FrameRateWrapper;
using foundation::ResolutionWrapper;

namespace {

constexpr std::string_view kDeviceTier = "DeviceTier", kVersion = "QualitySettingVersion",
                           kTierVersion = "TierQualitySettingVersion";

// Also drops the tier's name and both versions. Callers must store these again afterwards, or the
// next start would find them missing and clear the settings once more.
void ClearSettingsCache() {
  for (const std::string_view key :
       {kDeviceTier, kVersion, kTierVersion, BlurSettings::kTiltShiftEnabled,
        BlurSettings::kUiDynamicBlurEnabled, BlurSettings::kUiStaticBlurEnabled,
        ResolutionWrapper::kTargetResolution, FrameRateWrapper::kTargetFrameRate})
    Preferences::Delete(key);
}

// A key that was never stored counts as older. With 3 stored, version 4 gives true, while 3 and 2
// give false.
bool IsOlder(std::string_view key, int32_t version) {
  return !Preferences::Has(key) || Preferences::GetInt(key) < version;
}

// Stores the configured value only if there is none yet. With 60 stored and 30 configured it
// returns 60; after a clear it stores and returns 30.
int32_t ProcessSetting(std::string_view key, int32_t value) {
  if (!Preferences::Has(key)) Preferences::SetInt(key, value);
  return Preferences::GetInt(key);
}
std::string ProcessSetting(std::string_view key, const std::string& value) {
  if (!Preferences::Has(key)) Preferences::SetText(key, value);
  return Preferences::GetText(key);
}

void Apply(const DeviceTierQualityConfiguration& tier, foundation::ISessionCache* sessionCache) {
  // This must come before the first ProcessSetting, which would otherwise return values from the
  // former configuration. If ApplyTier has just cleared everything, this key is missing too and
  // the second clear finds nothing left.
  if (IsOlder(kTierVersion, tier.ConfigurationVersion)) ClearSettingsCache();
  Preferences::SetInt(kTierVersion, tier.ConfigurationVersion);
  const configuration::BlurConfigurationSettings& blur = tier.BlurConfigurationSettings;
  const int32_t tiltShift = ProcessSetting(BlurSettings::kTiltShiftEnabled, blur.TiltShiftEnabledQuality);
  const int32_t uiDynamic =
      ProcessSetting(BlurSettings::kUiDynamicBlurEnabled, blur.UiDynamicBlurEnabledQuality);
  const int32_t uiStatic =
      ProcessSetting(BlurSettings::kUiStaticBlurEnabled, blur.UiStaticBlurEnabledQuality);
  BlurSettings::SetBlurSettings(tiltShift, uiDynamic, uiStatic);
  // The default is the configured value, even where a stored one wins in the next call.
  ResolutionWrapper::DefaultResolution = tier.TargetResolution;
  ResolutionWrapper::SetResolution(
      ProcessSetting(ResolutionWrapper::kTargetResolution, tier.TargetResolution), sessionCache);
  const int32_t frameRate = tier.FramerateClampSettings.ClampedFramerate;
  FrameRateWrapper::DefaultFramerate = frameRate;
  FrameRateWrapper::SetFrameRate(ProcessSetting(FrameRateWrapper::kTargetFrameRate, frameRate), sessionCache);
}

// Works on its own copy, so that the setup below can't alter the caller's configuration, which
// ApplyWithoutTiers still reads if this throws.
void ApplyTier(configuration::QualityConfiguration remote, foundation::ISessionCache* sessionCache) {
  ResolutionWrapper::Settings = remote.ResolutionSettings;
  remote.SetupRemoteQualityConfiguration();
  std::string tier = foundation::DeviceSpecs::Get().tier;
  if (core::IsBlank(tier)) tier = "Undefined";
  const int32_t version = remote.DeviceTierSettings.ConfigurationVersion;
  if (Preferences::GetText(kDeviceTier) != tier || IsOlder(kVersion, version)) ClearSettingsCache();
  const auto known = remote.TierQualityConfigurations.find(tier);
  Apply(known == remote.TierQualityConfigurations.end()
            ? remote.DeviceTierSettings.UndefinedDeviceTierQualityConfiguration
            : known->second,
        sessionCache);
  // Stored after Apply, because a clear in there deletes both keys. If Apply throws, they aren't
  // updated, and the next start compares again.
  Preferences::SetText(kDeviceTier, tier);
  Preferences::SetInt(kVersion, version);
}

void ApplyWithoutTiers(const configuration::QualityConfiguration& remote) {
  BlurSettings::SetBlurSettings(2, 2, 2);
  if (std::ranges::find(remote.ClampedTiers, foundation::DeviceSpecs::Get().tier) !=
      remote.ClampedTiers.end())
    FrameRateWrapper::SetTarget(remote.ClampedFramerate);
}

}  // namespace

void InitializeQualitySettings(const configuration::QualityConfiguration& remote,
                               const std::optional<configuration::QualityConfig>& ofOperators,
                               foundation::ISessionCache* sessionCache,
                               const std::function<void(int32_t initial, int32_t given)>& reclassified) {
  using foundation::QualityWrapper;
  const int32_t initial = QualityWrapper::Level();
  const auto strategy = foundation::ClassificationStrategy::Named(remote.ClassificationStrategy);
  foundation::QualitySettings::Initialize(strategy);
  // Operators' thresholds replace those of QualitySettingsData if given. A device that the
  // strategy can't classify gets -1.
  QualityWrapper::DefaultLevel =
      strategy
          .Classify(ofOperators ? *ofOperators : foundation::QualitySettingsData::Config(),
                    foundation::DeviceSpecs::Get())
          .value_or(-1);
  // The level is read again because the new default may have changed it. Going from 1 to 2 calls
  // reclassified(1, 2); an unchanged level calls nothing.
  if (const int32_t given = QualityWrapper::Level(); given != initial && reclassified)
    reclassified(initial, given);

  bool hasTiers = remote.AdvancedQualitySettings;
  // A failure here doesn't stop the start: it is logged, and the fallback runs as if advanced
  // settings were off. Whatever ApplyTier had already set stays unless the fallback overwrites it.
  if (hasTiers) try {
      ApplyTier(remote, sessionCache);
    } catch (const std::exception& error) {
      logging::Error(error, "The device's tier can't be applied");
      platform::ObservabilityToolsWrapper::LogException(error);
      hasTiers = false;
    }
  if (!hasTiers) ApplyWithoutTiers(remote);
  if (sessionCache) sessionCache->EvaluateQualityChanges();
}

}  // namespace session
