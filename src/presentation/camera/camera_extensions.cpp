/*
 * Corrects the state of the match camera while the camera rig computes it, each part at one stage.
 * The turn limiter works on the position in the Body stage, three parts work in the Aim stage, and
 * the player keeper has its say in Finalize. Most changes go into positionCorrection, and the
 * parts read the final position, so a part builds on corrections made before it. The radii
 * adjuster instead changes the court's target group and leaves the state alone.
 */
#include "presentation/camera/camera_extensions.h"

#include "engine/core/rect.h"
#include "engine/core/scene_object.h"
#include "presentation/camera/camera_target_groups.h"

namespace presentation {

using core::Quaternion;
using core::Vector2;
using core::Vector3;
using render::CameraStage;
using render::CameraState;

namespace {

// The share of the gap that a radius closes in a second, and the radius for each unit that a point
// lies outside the picture.
constexpr float kRadiiLerp = 2.5f, kRadiusPerDistance = 1.7f;

// Drops the height, so the y of the result is the world's z.
Vector2 Ground(Vector3 v) { return {v.x, v.z}; }

}  // namespace

void GameplayCameraInterestPointsRadiiAdjust::Correct(render::VirtualCamera&, CameraStage stage,
                                                      CameraState& state, float seconds) {
  if (stage != CameraStage::Aim || !TargetCourtInterestGroup) return;
  const Quaternion toCamera = Inverse(state.FinalOrientation());
  const float high = std::tan(state.lens.fieldOfView * core::kDegreesToRadians / 2);
  using Group = WholeCourtInterestTargetGroup;
  for (const size_t slot : {Group::RightTop, Group::LeftTop, Group::LeftBottom, Group::RightBottom}) {
    render::TargetGroup::Target& point = TargetCourtInterestGroup->targets[slot];
    if (!point.target) continue;
    const Vector3 seen = toCamera * (point.target->Position() - state.FinalPosition());
    // The place in the picture, from −1 to 1 each way.
    const Vector2 at{seen.x / (seen.z * high * state.lens.aspect), seen.y / (seen.z * high)};
    // Zero for a point inside the picture, whose radius therefore shrinks again. A point at (1.5,
    // 0) is 0.5 outside and its radius tends to 0.85.
    const float outside = Distance(at, core::Rect{-1, -1, 2, 2}.Clamped(at));
    point.radius =
        core::Lerp(point.radius, outside * kRadiusPerDistance, kRadiiLerp * std::max(0.f, seconds));
  }
}

void GameplayCameraFollowCentralizer::Correct(render::VirtualCamera&, CameraStage stage, CameraState& state,
                                              float) {
  if (stage != CameraStage::Aim || !Follow || !_lookAtFocus) return;
  _lookAtFocus->Place();
  const Vector2 focus = Ground(_lookAtFocus->GetTransform().Position());
  const Vector2 follow = Ground(Follow->Position());
  const Vector2 camera = Ground(state.FinalPosition());
  // Keeps the camera's ground distance from the focus but puts it on the line through the followed
  // object. With the focus at (0, 0), the followed object at (0, −10) and the camera at (5, −12),
  // the distance is 13, the new place (0, −13) and the way (−5, −1).
  const Vector2 way = focus + (follow - focus).Normalized() * Distance(camera, focus) - camera;
  state.positionCorrection += Vector3{way.x, 0, way.y};

  // The camera keeps its pitch and turns to what it follows.
  const Vector3 forward = state.FinalOrientation() * Vector3::Forward;
  // The final position now includes the correction above, so the camera turns from its new place.
  // Keeping the old ground length beside an unchanged forward.y is what preserves the pitch.
  const Vector2 towards = (follow - Ground(state.FinalPosition())).Normalized() * Ground(forward).Magnitude();
  state.orientation = Quaternion::LookRotation({towards.x, forward.y, towards.y});
}

void GameplayCameraRetreatLimiter::Correct(render::VirtualCamera&, CameraStage stage, CameraState& state,
                                           float) {
  if (stage != CameraStage::Aim) return;
  const float z = state.FinalPosition().z;
  // Adds only the excess: with a limit of 15, a camera at z = −17 moves by 2, and one within the
  // limit by nothing.
  state.positionCorrection.z += core::Clamp(z, -_maxRetreat, _maxRetreat) - z;
}

void GameplayCameraTurnLimiter::Correct(render::VirtualCamera& camera, CameraStage stage, CameraState& state,
                                        float) {
  constexpr float mostAside = 0.2f;  // metres for each metre ahead
  if (stage != CameraStage::Body || !camera.lookAt) return;
  if (auto* group = camera.lookAt->GetObject().Get<render::TargetGroup>()) group->Place();
  const Vector3 middle = camera.lookAt->Position();
  const float aside = std::abs(middle.z - state.position.z) * mostAside;
  // tanh bends the sideways offset smoothly towards its limit instead of stopping it hard. At 20
  // metres the limit is 4, so an offset of 4 becomes about 3.05 and a small one hardly changes.
  // The test avoids dividing by zero.
  if (aside > 0) state.position.x = middle.x + aside * std::tanh((state.position.x - middle.x) / aside);
}

void GameplayCameraPlayerKeeper::Correct(render::VirtualCamera&, CameraStage stage, CameraState& state,
                                         float) {
  constexpr float besidePlayer = 1.1f;  // metres beside the player that must show, too
  constexpr float belowPlayer = 0.12f;  // the share of the picture where the buttons are
  if (stage != CameraStage::Finalize || !Player) return;
  const Vector3 seen = Inverse(state.FinalOrientation()) * (Player->Position() - state.FinalPosition());
  const float high = seen.z * std::tan(state.lens.fieldOfView * core::kDegreesToRadians / 2);
  // Half the picture's width at the player's depth, less the margin, and the part of its lower
  // half that stays above the buttons: 0.76 of it.
  const float aside = high * state.lens.aspect - besidePlayer, down = high * (1 - 2 * belowPlayer);
  if (aside <= 0 || down <= 0) return;  // the player is behind the camera or fills the picture
  const Vector3 kept{core::Clamp(seen.x, -aside, aside), std::max(seen.y, -down), seen.z};
  // Shifts the camera by as much as the player is out of bounds, without turning it. If aside is
  // 1.9 and the player is 2.5 to the right, it moves 0.6 to the right. The depth stays the same,
  // and there is no limit at the top.
  state.positionCorrection += state.FinalOrientation() * (seen - kept);
}

}  // namespace presentation
