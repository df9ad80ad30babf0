#include "presentation/camera/camera_systems.h"

#include "match/simulation/systems/add_system.h"
#include "presentation/camera/camera_frame_ball_system.h"
#include "presentation/camera/camera_shake_system.h"
#include "presentation/camera/camera_system.h"
#include "presentation/camera/change_camera_anchor_system.h"
#include "presentation/camera/official_review_visual_system.h"
#include "presentation/camera/teleport_camera_systems.h"

namespace presentation {

void RegisterCameraSystems(match::SystemRegistry& registry) {
  using match::AddSystem;
  AddSystem<CameraServingSideSystem>(registry);
  AddSystem<CameraSystem>(registry);
  AddSystem<CameraFrameBallSystem>(registry);
  AddSystem<CameraShakeSystem>(registry);
  AddSystem<ServeTeleportCameraSystem>(registry);
  AddSystem<TeleportCameraSystem>(registry);
  AddSystem<OfficialReviewVisualSystem>(registry);
  AddSystem<CourtLinesVisualSystem>(registry);

  // Only replays offer it.
  AddSystem<ChangeCameraAnchorSystem>(
      registry, [](match::MatchBuild& build) -> std::shared_ptr<ecs::ISystem> {
        const auto control = build.Services.Find<ICameraSideControl>();
        if (!control) return std::make_shared<ecs::Feature>("Swap Camera");
        return std::make_shared<ChangeCameraAnchorSystem>(build.Contexts, *control,
                                                          build.Services.Get<IReplayArenaFlipper>());
      });
}

}  // namespace presentation
