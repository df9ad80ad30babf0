#include "foundation/client/quality_configuration.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"

FIELDS(foundation::ResolutionClamp, {"ClampedResolution", &R::ClampedResolution})
FIELDS(foundation::ResolutionSettings, {"UltraResolution", &R::UltraResolution},
       {"HighResolution", &R::HighResolution}, {"MediumResolution", &R::MediumResolution},
       {"LowResolution", &R::LowResolution})
FIELDS(foundation::QualityConfiguration, {"EnableClothQualityRequirement", &R::EnableClothQualityRequirement},
       {"EnableArenaVideoQualityRequirement", &R::EnableArenaVideoQualityRequirement},
       {"EnableDualCharacterGyroQualityRequirement", &R::EnableDualCharacterGyroQualityRequirement},
       {"DisableArenaObjectsList", &R::DisableArenaObjectsList},
       {"ClassificationStrategy", &R::ClassificationStrategy}, {"TestGroup", &R::TestGroup},
       {"AdvancedQualitySettings", &R::AdvancedQualitySettings},
       {"ResolutionSettings", &R::ResolutionSettings}, {"ClampedTiers", &R::ClampedTiers},
       {"ClampedFramerate", &R::ClampedFramerate})

namespace foundation {

int32_t ResolutionSettings::GetLevel(std::string_view name) {
  for (size_t i = 0; i < ResolutionNames.size(); ++i)
    if (core::EqualsIgnoringCase(ResolutionNames[i], name)) return int32_t(i);
  return 1;
}

const ResolutionClamp& ResolutionSettings::GetClamp(std::string_view name) const {
  return *std::array{&LowResolution, &MediumResolution, &HighResolution,
                     &UltraResolution}[size_t(GetLevel(name))];
}

float ResolutionSettings::GetMultiplier(int32_t level) const {
  const bool isKnown = level >= 0 && level < int32_t(ResolutionNames.size());
  return isKnown ? GetClamp(ResolutionNames[size_t(level)]).ClampedResolution : 1;
}

}  // namespace foundation
