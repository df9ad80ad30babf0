#pragma once

#include "configuration/quality_config.h"
#include "configuration/quality_settings.h"

namespace foundation {
class ISessionCache;
}

namespace session {

// Sets the device's quality level, blurs, resolution and frame rate. The player's own choices stay until the
// device moves to another tier or operators raise a ConfigurationVersion.
void InitializeQualitySettings(
    const configuration::QualityConfiguration& remote,
    const std::optional<configuration::QualityConfig>& ofOperators = {},
    foundation::ISessionCache* sessionCache = nullptr,
    const std::function<void(int32_t initial, int32_t given)>& reclassified = nullptr);

}  // namespace session
