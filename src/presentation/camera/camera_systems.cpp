/*
 * Gathers the registration of the camera's systems, from shaking to teleporting, in one function,
 * so that callers need only pass their registry.
 */
#include "presentation/camera/camera_systems.h"

#include "match/simulation/systems/system_registry.h"

namespace presentation {

void RegisterCameraSystems(match::SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterCameraFrameBallSystem, RegisterCameraShakeSystem, RegisterCameraSystem,
                   RegisterChangeCameraAnchorSystem, RegisterOfficialReviewVisualSystem,
                   RegisterTeleportCameraSystems);
}

}  // namespace presentation
