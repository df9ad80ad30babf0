/*
 * Three behaviours that adjust the match camera a little in each frame, by what is on the court.
 * Two of them write to the same kind of camera offset, one its depth and the other its height,
 * while the third moves the near plane of the lens. Each does nothing until the objects it needs
 * are set.
 */
#include "presentation/camera/camera_controllers.h"

#include "engine/core/time.h"
#include "engine/core/transform.h"
#include "engine/render/camera.h"
#include "engine/render/rig/camera_bodies.h"

namespace presentation {

using core::Vector3;

namespace {
constexpr float kEndCourt = 12;         // from the net to where the player stands at the end of the court
constexpr float kNearestPlane = 0.05f;  // the nearest that a camera can see
}  // namespace

void GameplayCameraDepthController::Update() {
  if (!Transposer || !PlayerAnchor) return;
  // The distance counts alike on both sides of the net: at z = −6 it is 6 / 12, halfway between
  // the two depths.
  const float way = std::abs(PlayerAnchor->Position().z) / kEndCourt;
  Transposer->followOffset.z = core::Lerp(PlayerAtNetCameraDepth, PlayerAtEndCourtCameraDepth, way);
}

void GameplayCameraNearPlaneController::Update() {
  const render::Camera* camera = render::Camera::Main();
  if (!camera || !VirtualCamera) return;
  const core::Transform& place = camera->GetTransform();
  const float half = std::tan(camera->fieldOfView * core::kDegreesToRadians / 2);
  render::Lens& lens = VirtualCamera->lens;
  // The z of the middle of the near plane's lower edge; the net is at z = 0.
  const float edge = place.Position().z + lens.nearPlane * (place.Forward().z - half * place.Up().z);
  const float way = Speed * 60 * core::Time::Delta();
  // The plane goes out until its edge is within the barrier, then back, so it hovers there by one
  // step. A Speed of 0.1 gives 0.1 metres in a 60th of a second at any frame rate.
  const float changed = lens.nearPlane + (std::abs(edge) < NearPlaneBarrier ? -way : way);
  lens.nearPlane = core::Clamp(changed, kNearestPlane, lens.farPlane / 2);
}

void GamplayCameraHeightController::Start() {
  if (Transposer) _originalOffset = Transposer->followOffset;
}

void GamplayCameraHeightController::Update() {
  const render::Camera* camera = render::Camera::Main();
  if (!camera || !Transposer) return;
  if (!Running) {
    Transposer->followOffset = _originalOffset;
    return;
  }
  float highest = 0;
  for (const auto& anchor : {OpponentAnchor, EndCourtLeft, EndCourtRight})
    if (anchor) highest = std::max(highest, camera->WorldToViewport(anchor->Position()).y);
  const float error = highest - ScreenTopHeight;
  // The buffer stops the camera from trembling around its goal. With the defaults, heights from
  // about 0.68 to 0.72 are left alone, while 0.75 lowers the camera by a metre per second.
  if (std::abs(error) <= AllowedHeightBuffer) return;
  float& height = Transposer->followOffset.y;
  height = core::Clamp(height - core::Sign(error) * Speed * core::Time::Delta(), MinHeight, MaxHeight);
}

}  // namespace presentation
