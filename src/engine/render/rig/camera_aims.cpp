/*
 * Aims virtual cameras in the Aim stage, at one target or at a group. Composer turns the camera
 * until the target lands at a chosen place on the screen. GroupComposer first has the group move
 * its object to the weighted middle, aims there through Composer, and then sets the distance from
 * the middle. Orientation and distance are kept between calls, so damping goes on from the last
 * result.
 */
#include "engine/render/rig/camera_aims.h"

#include "engine/core/scene_object.h"

namespace render {

using core::Quaternion;
using core::Vector3;

void Composer::Aim(CameraState& state, Vector3 target, float seconds) {
  const Vector3 way = target - state.position;
  if (way.SqrMagnitude() < 1e-8f) return;
  // How far the target's place on the screen lies off the view's axis, in degrees.
  const float half = std::tan(state.lens.fieldOfView * core::kDegreesToRadians / 2);
  // With a 60 degree field of view and screenY 0.75, `down` is atan(0.5 * tan 30°), about 16.1
  // degrees. The goal looks straight at the target and then undoes that turn, so the target
  // appears below the centre.
  const float right = std::atan((screenX - 0.5f) * 2 * half * state.lens.aspect) * core::kRadiansToDegrees;
  const float down = std::atan((screenY - 0.5f) * 2 * half) * core::kRadiansToDegrees;
  const Quaternion goal =
      Quaternion::LookRotation(way, state.up) * Inverse(Quaternion::Euler(down, right, 0));
  _orientation = Slerp(_orientation, goal, Damped(1.f, damping, seconds));
  state.orientation = _orientation;
}

void Composer::Make(VirtualCamera& camera, CameraStage stage, CameraState& state, float seconds) {
  if (stage == CameraStage::Aim && camera.lookAt) Aim(state, camera.lookAt->Position(), seconds);
}

void TargetGroup::OnCloned(const core::Copies& copies) {
  for (Target& target : targets) copies.Follow(target.target);
}

bool TargetGroup::IsEmpty() const {
  return std::ranges::none_of(targets, [](const Target& t) { return t.target && t.weight > 0; });
}

void TargetGroup::Place() {
  Vector3 sum;
  float weights = 0;
  for (const Target& target : targets) {
    if (!target.target || target.weight <= 0) continue;
    sum += target.target->Position() * target.weight;
    weights += target.weight;
  }
  // If no target counts, the object stays where it is and nothing is divided by 0.
  if (weights > 0) GetTransform().SetPosition(sum / weights);
}

void GroupComposer::Make(VirtualCamera& camera, CameraStage stage, CameraState& state, float seconds) {
  if (stage != CameraStage::Aim || !camera.lookAt) return;
  auto* group = camera.lookAt->GetObject().Get<TargetGroup>();
  if (!group || group->IsEmpty()) return Composer::Make(camera, stage, state, seconds);
  group->Place();
  const Vector3 middle = group->GetTransform().Position();
  Aim(state, middle, seconds);

  // This must follow Aim, since the fit is measured along the orientation it has just set.
  const Quaternion toCamera = Inverse(state.orientation);
  const float high = std::tan(state.lens.fieldOfView * core::kDegreesToRadians / 2) * framingSize;
  const float wide = high * state.lens.aspect;
  float distance = 0;  // from the camera to the middle, at which all targets just fit
  for (const TargetGroup::Target& target : group->targets) {
    if (!target.target || target.weight <= 0) continue;
    const Vector3 seen = toCamera * (target.target->Position() - middle);
    // A target fits if |x| + radius is at most `wide` times its depth, distance + seen.z. With x
    // 4, radius 1, wide 0.5 and z 2, that gives 5 / 0.5 - 2 = 8.
    distance = std::max({distance, (std::abs(seen.x) + target.radius) / wide - seen.z,
                         (std::abs(seen.y) + target.radius) / high - seen.z});
  }
  distance = core::Clamp(distance, minimumDistance, maximumDistance);
  _distance += Damped(distance - _distance, framingDamping, seconds);
  state.position = middle - state.orientation * Vector3::Forward * _distance;
}

}  // namespace render
