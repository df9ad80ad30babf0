/*
 * Holds the process's one configuration object and spreads its remote part to the global switches
 * for logging, input, haptics, picture quality and card effects. A login's JSON first updates that
 * object, then the overload without parameters applies it. All functions reach the object through
 * Current(), so replacing it there changes what later Settings() calls return, while pointers
 * copied earlier keep the former one.
 */
#include "session/remote_settings.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/folders.h"
#include "engine/core/log.h"
#include "foundation/client/drag_threshold.h"
#include "foundation/client/gamepad_input.h"
#include "foundation/client/haptic_config.h"
#include "foundation/client/haptic_service.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/client/resolution_wrapper.h"
#include "foundation/client/vulkan_gate.h"
#include "metagame/requests/game_center_activities.h"
#include "platform/modules/logger.h"
#include "ui/cards/dual_character_effect.h"

namespace session {

// Created at the first call. Returned as a changeable reference, so that EnableDeveloperSettings
// can put another object in its place.
static std::shared_ptr<configuration::IRuntimeConfiguration>& Current() {
  static auto configuration = configuration::ShippedConfiguration(core::Folders::Content());
  return configuration;
}
const std::shared_ptr<configuration::IRuntimeConfiguration>& Settings() { return Current(); }

configuration::DebugRuntimeConfiguration& EnableDeveloperSettings() {
  // Returns existing developer settings, as others may already hold them.
  if (const auto former = std::dynamic_pointer_cast<configuration::DebugRuntimeConfiguration>(Current()))
    return *former;
  const auto own = std::make_shared<configuration::DebugRuntimeConfiguration>();
  // Carries over the remote values in force. This must precede the assignment below, since
  // Settings() reads the same pointer.
  own->UpdateRemoteConfiguration(Settings()->RemoteConfiguration());
  Current() = own;
  return *own;
}

// Kept apart from DualCharacterSettings::Mode, so that a later ApplyRemoteSettings can't undo the
// override. Empty means that the remote setting counts.
static std::optional<configuration::DualCharacterEffectMode> developersDualCharacterEffectMode;

void OverrideDualCharacterEffectMode(configuration::DualCharacterEffectMode mode) {
  developersDualCharacterEffectMode = mode;
  ui::DualCharacterSettings::Mode = mode;
}

void ApplyRemoteSettings(const json::Value& remoteConfigs) try {
  // The JSON is parsed in full before the update is called, so a parsing error leaves the current
  // configuration in place.
  Settings()->UpdateRemoteConfiguration(configuration::RemoteConfiguration::FromJson(remoteConfigs));
  configuration::GoogleSignInConfiguration::SaveLastKnownEnabled(
      Settings()->RemoteConfiguration().GoogleSignInConfiguration.Enabled);
  foundation::VulkanGateAndroid::SetVulkanDisabled(!Settings()->RemoteConfiguration().EnableAndroidVulkan);
  ApplyRemoteSettings();
} catch (const core::Error& error) {
  logging::Error(error, "The remote settings can't be read: all stays as it was");
}

void ApplyRemoteSettings() {
  const configuration::RemoteConfiguration& remote = Settings()->RemoteConfiguration();
  // The number comes from outside and is limited to valid levels: -3 becomes 0, and one above
  // Fatal becomes Fatal.
  platform::Logger::EnabledLogLevel =
      platform::LogLevel(std::clamp(remote.ApplicationLogLevel, 0, int32_t(platform::LogLevel::Fatal)));
  foundation::GamepadInput::Enabled = remote.EnableGamepad;
  foundation::HapticConfig::Current().ApplyFrom(remote);
  foundation::HapticService::InvalidateDriver();
  using foundation::ResolutionWrapper;
  // Assigned first, so that the resolution is chosen and set with the new settings in place.
  ResolutionWrapper::Settings = remote.QualitySettings.ResolutionSettings;
  ResolutionWrapper::SetResolution(ResolutionWrapper::Chosen());
  foundation::QualityWrapper::QualitySettingsConfig = remote.QualitySettings;
  foundation::QualityWrapper::QualitySettingsConfig.SetupRemoteQualityConfiguration();
  ui::DualCharacterSettings::Mode =
      developersDualCharacterEffectMode.value_or(remote.DualCharacterEffect.EffectMode());
  foundation::DPIDragThreshold::UpdatePixelDragThreshold(remote.UIDragConfiguration.MmDragThreshold);
}

}  // namespace session
