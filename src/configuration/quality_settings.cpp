/*
 * Names the members of the quality settings as text and turns resolution names into shares of the
 * full resolution. SetupRemoteQualityConfiguration builds the map by tier from DeviceTierSettings
 * and ResolutionSettings, so it must run after both are filled and again when they change.
 * GetClamp relies on GetLevel for the order from low to ultra, and GetMultiplier goes through
 * both.
 */
#include "configuration/quality_settings.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"

// TierQualityConfigurations has no entry, since the setup derives it from the other members.
FIELDS(configuration::ResolutionClamp, {"ClampedResolution", &R::ClampedResolution})
FIELDS(configuration::ResolutionSettings, {"UltraResolution", &R::UltraResolution},
       {"HighResolution", &R::HighResolution}, {"MediumResolution", &R::MediumResolution},
       {"LowResolution", &R::LowResolution})
FIELDS(configuration::BlurConfigurationSettings, {"TiltShiftEnabledQuality", &R::TiltShiftEnabledQuality},
       {"UiDynamicBlurEnabledQuality", &R::UiDynamicBlurEnabledQuality},
       {"UiStaticBlurEnabledQuality", &R::UiStaticBlurEnabledQuality})
FIELDS(configuration::FramerateClampSettings, {"ClampedFramerate", &R::ClampedFramerate})
FIELDS(configuration::DeviceTierQualityConfiguration, {"Tier", &R::Tier},
       {"BlurConfigurationSettings", &R::BlurConfigurationSettings},
       {"FramerateClampSettings", &R::FramerateClampSettings}, {"TargetResolution", &R::TargetResolution},
       {"ResolutionClamp", &R::ResolutionClamp}, {"ConfigurationVersion", &R::ConfigurationVersion})
FIELDS(configuration::DeviceTierSettings, {"ConfigurationVersion", &R::ConfigurationVersion},
       {"UndefinedDeviceTierQualityConfiguration", &R::UndefinedDeviceTierQualityConfiguration},
       {"Tier1QualityConfiguration", &R::Tier1QualityConfiguration},
       {"Tier2QualityConfiguration", &R::Tier2QualityConfiguration},
       {"Tier3QualityConfiguration", &R::Tier3QualityConfiguration},
       {"Tier4QualityConfiguration", &R::Tier4QualityConfiguration},
       {"Tier5QualityConfiguration", &R::Tier5QualityConfiguration},
       {"Tier6QualityConfiguration", &R::Tier6QualityConfiguration})
FIELDS(configuration::QualityConfiguration,
       {"EnableClothQualityRequirement", &R::EnableClothQualityRequirement},
       {"EnableArenaVideoQualityRequirement", &R::EnableArenaVideoQualityRequirement},
       {"EnableDualCharacterGyroQualityRequirement", &R::EnableDualCharacterGyroQualityRequirement},
       {"DisableArenaObjectsList", &R::DisableArenaObjectsList},
       {"ClassificationStrategy", &R::ClassificationStrategy}, {"TestGroup", &R::TestGroup},
       {"AdvancedQualitySettings", &R::AdvancedQualitySettings},
       {"ResolutionSettings", &R::ResolutionSettings}, {"DeviceTierSettings", &R::DeviceTierSettings},
       {"ClampedTiers", &R::ClampedTiers}, {"ClampedFramerate", &R::ClampedFramerate})

namespace configuration {

int32_t ResolutionSettings::GetLevel(std::string_view name) {
  for (size_t i = 0; i < ResolutionNames.size(); ++i)
    if (core::EqualsIgnoringCase(ResolutionNames[i], name)) return int32_t(i);
  // The index of "medium". It is a valid index, so GetClamp can use any result unchecked.
  return 1;
}

const ResolutionClamp& ResolutionSettings::GetClamp(std::string_view name) const {
  // The pointers must keep the order of ResolutionNames. "HIGH" gives level 2 and so
  // HighResolution, 0.85 by default.
  return *std::array{&LowResolution, &MediumResolution, &HighResolution,
                     &UltraResolution}[size_t(GetLevel(name))];
}

void QualityConfiguration::SetupRemoteQualityConfiguration() {
  const configuration::DeviceTierSettings& all = DeviceTierSettings;
  // Removes tiers from an earlier run whose names are no longer in use.
  TierQualityConfigurations.clear();
  for (const DeviceTierQualityConfiguration* tier :
       {&all.UndefinedDeviceTierQualityConfiguration, &all.Tier1QualityConfiguration,
        &all.Tier2QualityConfiguration, &all.Tier3QualityConfiguration, &all.Tier4QualityConfiguration,
        &all.Tier5QualityConfiguration, &all.Tier6QualityConfiguration}) {
    // The key is the Tier text, not the member's name. If two tiers share a text, the later one
    // wins.
    DeviceTierQualityConfiguration& configuration = TierQualityConfigurations[tier->Tier] = *tier;
    // Changes the copy only. By default "Tier 6" targets "low", so its 0.7 becomes 0.65 in the
    // map.
    configuration.ResolutionClamp = ResolutionSettings.GetClamp(tier->TargetResolution);
  }
}

float ResolutionSettings::GetMultiplier(int32_t level) const {
  // Checked before indexing, as levels such as -1 and 4 have no name.
  const bool isKnown = level >= 0 && level < int32_t(ResolutionNames.size());
  return isKnown ? GetClamp(ResolutionNames[size_t(level)]).ClampedResolution : 1;
}

}  // namespace configuration
