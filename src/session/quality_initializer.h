#pragma once

#include "configuration/quality_config.h"
#include "configuration/quality_settings.h"

namespace foundation {
class ISessionCache;
}

namespace session {

// Gives the device its quality level, blurs, sharpness and frame rate. What the player chose stays, until his
// device comes into another tier or operators raise a ConfigurationVersion.
void InitializeQualitySettings(
    const configuration::QualityConfiguration& remote,
    const std::optional<configuration::QualityConfig>& ofOperators = {},
    foundation::ISessionCache* sessionCache = nullptr,
    const std::function<void(int32_t initial, int32_t given)>& reclassified = nullptr);

}  // namespace session
