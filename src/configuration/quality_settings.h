#pragma once

namespace configuration {

struct ResolutionClamp {
  float ClampedResolution = 1;  // share of the full resolution
};

struct ResolutionSettings {
  static constexpr std::array<std::string_view, 4> ResolutionNames{"low", "medium", "high", "ultra"};

  ResolutionClamp UltraResolution{1}, HighResolution{0.85f}, MediumResolution{0.75f}, LowResolution{0.65f};

  // `name` may be in any letter case. Unknown names count as "medium".
  static int32_t GetLevel(std::string_view name);
  const ResolutionClamp& GetClamp(std::string_view name) const;
  float GetMultiplier(int32_t level) const;  // 1 for an unknown level
};

// The quality level from which on each blur is enabled.
struct BlurConfigurationSettings {
  int32_t TiltShiftEnabledQuality = 3, UiDynamicBlurEnabledQuality = 3, UiStaticBlurEnabledQuality = 3;
};

struct FramerateClampSettings {
  int32_t ClampedFramerate = 60;
};

// What devices of one tier start with.
struct DeviceTierQualityConfiguration {
  std::string Tier;
  configuration::FramerateClampSettings FramerateClampSettings;
  std::string TargetResolution;
  configuration::ResolutionClamp ResolutionClamp{0.7f};
  configuration::BlurConfigurationSettings BlurConfigurationSettings;
  int32_t ConfigurationVersion = 0;
};

struct DeviceTierSettings {
  int32_t ConfigurationVersion = 0;
  DeviceTierQualityConfiguration UndefinedDeviceTierQualityConfiguration{"Undefined", {60}, "high"};
  DeviceTierQualityConfiguration Tier1QualityConfiguration{"Tier 1", {60}, "high"};  // the fastest
  DeviceTierQualityConfiguration Tier2QualityConfiguration{"Tier 2", {60}, "high"};
  DeviceTierQualityConfiguration Tier3QualityConfiguration{"Tier 3", {60}, "medium"};
  DeviceTierQualityConfiguration Tier4QualityConfiguration{"Tier 4", {60}, "medium"};
  DeviceTierQualityConfiguration Tier5QualityConfiguration{"Tier 5", {30}, "medium"};
  DeviceTierQualityConfiguration Tier6QualityConfiguration{"Tier 6", {30}, "low"};
};

// The quality level that each expensive effect requires, as the online services set it.
struct QualityConfiguration {
  int32_t EnableClothQualityRequirement = 2;
  int32_t EnableArenaVideoQualityRequirement = 2;
  int32_t EnableDualCharacterGyroQualityRequirement = 1;
  std::vector<int32_t> DisableArenaObjectsList;
  std::string ClassificationStrategy = "IgnoreDeviceTierStrategy";
  std::string TestGroup = "Control";
  bool AdvancedQualitySettings = false;
  configuration::ResolutionSettings ResolutionSettings;
  configuration::DeviceTierSettings DeviceTierSettings;
  std::map<std::string, DeviceTierQualityConfiguration> TierQualityConfigurations;  // by tier, once set up
  std::vector<std::string> ClampedTiers;
  int32_t ClampedFramerate = 30;

  void SetupRemoteQualityConfiguration();  // gives each tier its resolution
};

}  // namespace configuration
