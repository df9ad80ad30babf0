#include "app/client/remote_settings.h"

#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "foundation/client/drag_threshold.h"
#include "foundation/client/gamepad_input.h"
#include "foundation/client/haptic_config.h"
#include "foundation/client/haptic_service.h"
#include "foundation/client/haptics_configuration.h"
#include "foundation/client/quality_wrapper.h"

namespace app {
namespace {

struct DragSettings {
  float MmDragThreshold = 2.5f;
};
struct ClientSettings {
  bool EnableGamepad = true;
  foundation::QualityConfiguration QualitySettings;
  DragSettings UIDragConfiguration;
};

}  // namespace
}  // namespace app

FIELDS(app::DragSettings, {"MmDragThreshold", &R::MmDragThreshold})
FIELDS(app::ClientSettings, {"EnableGamepad", &R::EnableGamepad}, {"QualitySettings", &R::QualitySettings},
       {"UIDragConfiguration", &R::UIDragConfiguration})

namespace app {

void ApplyRemoteSettings(const json::Value& remoteConfigs) try {
  const auto haptics = json::Read<foundation::HapticsConfiguration>(remoteConfigs);
  auto settings = json::Read<ClientSettings>(remoteConfigs);

  foundation::GamepadInput::Enabled = settings.EnableGamepad;
  foundation::HapticConfig::Current().ApplyFrom(haptics);
  foundation::HapticService::InvalidateDriver();
  settings.QualitySettings.SetupRemoteQualityConfiguration();
  foundation::QualityWrapper::QualitySettingsConfig = std::move(settings.QualitySettings);
  foundation::DPIDragThreshold::UpdatePixelDragThreshold(settings.UIDragConfiguration.MmDragThreshold);
} catch (const core::Error& error) {
  logging::Error(error, "The remote settings can't be read: all stays as it was");
}

}  // namespace app
