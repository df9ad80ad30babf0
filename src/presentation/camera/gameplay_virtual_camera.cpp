/*
 * Builds a virtual camera as one scene object with a rig and its extensions, and steers it by
 * finding those components on the object again. Nothing but the target group is kept here, so the
 * components themselves hold the state.
 */
#include "presentation/camera/gameplay_virtual_camera.h"

#include "engine/core/scene_object.h"
#include "engine/render/rig/camera_bodies.h"
#include "presentation/camera/camera_extensions.h"
#include "presentation/camera/winner_ball_follow.h"

namespace presentation {

// Adds the components which the methods below look up, so an object made in another way would lack
// them. The returned component comes last, when the rig and the extensions are already in place.
GameplayVirtualCamera& GameplayVirtualCamera::Create(std::string name, core::Transform& parent,
                                                     core::Transform& follow) {
  core::SceneObject& object = core::SceneObject::Create(std::move(name), &parent);
  auto& rig = object.Add<render::VirtualCamera>();
  rig.follow = &follow;
  rig.lens.fieldOfView = 50;
  object.Add<render::Transposer>();
  object.Add<GameplayCameraTurnLimiter>();
  object.Add<render::GroupComposer>();
  object.Add<render::CameraConfiner>();
  object.Add<render::ImpulseListener>();
  object.Add<GameplayCameraWinnerBallFollow>();
  object.Add<GameplayCameraPlayerKeeper>();  // last, so that no other extension overrules it
  return object.Add<GameplayVirtualCamera>();
}

render::VirtualCamera& GameplayVirtualCamera::Rig() const {
  return *GetObject().Get<render::VirtualCamera>();
}
int GameplayVirtualCamera::Priority() const { return Rig().priority; }
void GameplayVirtualCamera::SetPriority(int priority) { Rig().priority = priority; }

void GameplayVirtualCamera::StartTracking(core::Transform& target) {
  GetObject().Get<GameplayCameraWinnerBallFollow>()->StartTracking(target);
}
void GameplayVirtualCamera::StartRelaxing() {
  GetObject().Get<GameplayCameraWinnerBallFollow>()->StartRelaxing();
}
void GameplayVirtualCamera::SetRelaxingNormalizedTime(float time) {
  GetObject().Get<GameplayCameraWinnerBallFollow>()->SetRelaxingNormalizedTime(time);
}

void GameplayVirtualCamera::SetConfiner(render::CameraVolume& volume) {
  GetObject().Get<render::CameraConfiner>()->volume = &volume;
}
void GameplayVirtualCamera::SetupTargetGroup(core::Transform& parent) {
  _targetGroup.Setup(Rig(), GetObject().Get<GameplayCameraFollowCentralizer>(), parent);
}

// The player is needed twice: the target group counts them among what the view looks at, and the
// keeper holds them for its own correction. The opponent goes to the group alone.
void GameplayVirtualCamera::AddPlayerToTargetGroup(core::Transform& player) {
  _targetGroup.AddPlayer(player);
  GetObject().Get<GameplayCameraPlayerKeeper>()->Player = &player;
}

}  // namespace presentation
