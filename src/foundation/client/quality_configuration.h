#pragma once

namespace foundation {

struct ResolutionClamp {
  float ClampedResolution = 1;  // share of the full resolution
};

struct ResolutionSettings {
  static constexpr std::array<std::string_view, 4> ResolutionNames{"low", "medium", "high", "ultra"};

  ResolutionClamp UltraResolution{1}, HighResolution{0.85f}, MediumResolution{0.75f}, LowResolution{0.65f};

  // In any letter case; an unknown name is "medium".
  static int32_t GetLevel(std::string_view name);
  const ResolutionClamp& GetClamp(std::string_view name) const;
  float GetMultiplier(int32_t level) const;  // 1 for an unknown level
};

// Which quality level each costly thing asks for, as the online services set it.
struct QualityConfiguration {
  int32_t EnableClothQualityRequirement = 2;
  int32_t EnableArenaVideoQualityRequirement = 2;
  int32_t EnableDualCharacterGyroQualityRequirement = 1;
  std::vector<int32_t> DisableArenaObjectsList;
  std::string ClassificationStrategy = "IgnoreDeviceTierStrategy";
  std::string TestGroup = "Control";
  bool AdvancedQualitySettings = false;
  foundation::ResolutionSettings ResolutionSettings;
  std::vector<std::string> ClampedTiers;
  int32_t ClampedFramerate = 30;
};

}  // namespace foundation
