/*
 * Reads the remote JSON into typed settings and spreads them over the global switches of the
 * client. The structs hold the part of the JSON that is used here, and their initial values are
 * the defaults. Reading and applying are separate steps, so that unreadable data is noticed early.
 */
#include "app/client/remote_settings.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "foundation/client/drag_threshold.h"
#include "foundation/client/gamepad_input.h"
#include "foundation/client/haptic_config.h"
#include "foundation/client/haptic_service.h"
#include "foundation/client/haptics_configuration.h"
#include "foundation/client/quality_wrapper.h"
#include "foundation/client/resolution_wrapper.h"
#include "metagame/requests/game_center_activities.h"

namespace app {
namespace {

struct DragSettings {
  float MmDragThreshold = 2.5f;
};
struct ActivitySettings {
  bool enabled = false;
};
struct ClientSettings {
  bool EnableGamepad = true;
  foundation::QualityConfiguration QualitySettings;
  DragSettings UIDragConfiguration;
  ActivitySettings ActivitiesConfiguration;
};

}  // namespace
}  // namespace app

// The texts are the keys in the JSON. A member can be renamed freely, but a changed text no longer
// finds its setting.
FIELDS(app::DragSettings, {"MmDragThreshold", &R::MmDragThreshold})
FIELDS(app::ActivitySettings, {"enabled", &R::enabled})
FIELDS(app::ClientSettings, {"EnableGamepad", &R::EnableGamepad}, {"QualitySettings", &R::QualitySettings},
       {"UIDragConfiguration", &R::UIDragConfiguration},
       {"ActivitiesConfiguration", &R::ActivitiesConfiguration})

namespace app {

void ApplyRemoteSettings(const json::Value& remoteConfigs) try {
  // Both reads come before the first assignment: if one throws, nothing has been changed yet.
  const auto haptics = json::Read<foundation::HapticsConfiguration>(remoteConfigs);
  auto settings = json::Read<ClientSettings>(remoteConfigs);

  foundation::GamepadInput::Enabled = settings.EnableGamepad;
  foundation::HapticConfig::Current().ApplyFrom(haptics);
  foundation::HapticService::InvalidateDriver();
  metagame::GameCenterActivities::Enabled = settings.ActivitiesConfiguration.enabled;
  using foundation::ResolutionWrapper;
  ResolutionWrapper::Settings = settings.QualitySettings.ResolutionSettings;
  // Sets the player's choice again, because the line above may have changed what it means.
  ResolutionWrapper::SetResolution(ResolutionWrapper::Chosen());
  settings.QualitySettings.SetupRemoteQualityConfiguration();
  // Moves the quality settings away, so what needs them has to come before this.
  foundation::QualityWrapper::QualitySettingsConfig = std::move(settings.QualitySettings);
  foundation::DPIDragThreshold::UpdatePixelDragThreshold(settings.UIDragConfiguration.MmDragThreshold);
} catch (const core::Error& error) {
  logging::Error(error, "The remote settings can't be read: all stays as it was");
}

}  // namespace app
