/*
 * Works out where virtual cameras want the picture taken from. Advance starts from the object's
 * transform, sends the state through the parts stage by stage, and writes the uncorrected place
 * back for the next frame. A mixing camera instead advances its children and blends their states
 * into its own. Enabled cameras stand in one static list of plain pointers, which they enter in
 * OnEnable and leave in OnDisable.
 */
#include "engine/render/rig/virtual_camera.h"

#include "engine/core/scene_object.h"

namespace render {

using core::Quaternion;
using core::Vector3;

namespace {
std::vector<VirtualCamera*>& RunningVirtualCameras() {
  static std::vector<VirtualCamera*> running;
  return running;
}
}  // namespace

CameraState BlendStates(const CameraState& from, const CameraState& to, float t) {
  // What can't be blended, such as orthographic, up and aspect, switches over at the halfway
  // point.
  CameraState mixed = t < 0.5f ? from : to;
  mixed.position = Lerp(from.position, to.position, t);
  mixed.positionCorrection = Lerp(from.positionCorrection, to.positionCorrection, t);
  mixed.orientation = Slerp(from.FinalOrientation(), to.FinalOrientation(), t);
  // The line above has already worked both corrections into the orientation. Keeping one here
  // would apply it twice.
  mixed.orientationCorrection = Quaternion::Identity;
  mixed.lens.fieldOfView = core::Lerp(from.lens.fieldOfView, to.lens.fieldOfView, t);
  mixed.lens.orthographicSize = core::Lerp(from.lens.orthographicSize, to.lens.orthographicSize, t);
  mixed.lens.nearPlane = core::Lerp(from.lens.nearPlane, to.lens.nearPlane, t);
  mixed.lens.farPlane = core::Lerp(from.lens.farPlane, to.lens.farPlane, t);
  return mixed;
}

float Damped(float way, float damping, float seconds) {
  // The constant is ln 100, so 1 % is left when seconds equals damping. For a way of 10 and
  // damping 1, half a second covers 9. Two short steps leave as much as one long step, so the
  // frame rate doesn't matter.
  return damping <= 0 || seconds < 0 ? way : way * (1 - std::exp(-4.6051702f * seconds / damping));
}
Vector3 Damped(Vector3 way, float damping, float seconds) { return way * Damped(1.f, damping, seconds); }

std::span<VirtualCamera* const> VirtualCamera::All() { return RunningVirtualCameras(); }

void VirtualCamera::OnEnable() {
  static uint64_t count = 0;
  _since = ++count;
  _isCut = true;
  RunningVirtualCameras().push_back(this);
}
void VirtualCamera::OnDisable() { std::erase(RunningVirtualCameras(), this); }

void VirtualCamera::OnCloned(const core::Copies& copies) {
  copies.Follow(follow);
  copies.Follow(lookAt);
  _isCut = true;
}

bool VirtualCamera::IsMixed() const {
  const core::Transform* parent = GetTransform().Parent();
  return parent && parent->GetObject().Get<MixingCamera>();
}

void VirtualCamera::Advance(float seconds, float aspect) {
  // Negative seconds make Damped cover the whole way. The exchange limits a cut to a single
  // Advance.
  if (std::exchange(_isCut, false)) seconds = -1;
  core::Transform& place = GetTransform();
  _state = {.position = place.Position(), .orientation = place.Rotation(), .lens = lens};
  _state.lens.aspect = aspect;
  const auto parts = [&](auto&& action) {
    for (const auto& behaviour : GetObject().Behaviours())
      if (auto* part = dynamic_cast<CameraPart*>(behaviour.get()); part && part->IsRunning()) action(*part);
  };
  for (const auto stage : {CameraStage::Body, CameraStage::Aim, CameraStage::Noise, CameraStage::Finalize}) {
    parts([&](CameraPart& part) { part.Make(*this, stage, _state, seconds); });
    parts([&](CameraPart& part) { part.Correct(*this, stage, _state, seconds); });
  }
  // Corrections stay out of the transform, or the next Advance would start from them and they
  // would add up.
  place.SetPosition(_state.position);
  place.SetRotation(_state.orientation);
}

std::vector<VirtualCamera*> MixingCamera::Children() const {
  std::vector<VirtualCamera*> children;
  for (core::Transform& child : GetTransform().Children())
    if (auto* camera = child.GetObject().Get<VirtualCamera>()) children.push_back(camera);
  return children;
}

void MixingCamera::SetWeight(size_t child, float weight) {
  if (_weights.size() <= child) _weights.resize(child + 1);
  _weights[child] = std::max(0.f, weight);
}

// Keeps a running average: weights 1, 1 and 2 blend the second child at 1/2 and the third at 2/4,
// which gives shares of 1/4, 1/4 and 1/2. If no running child has a positive weight, the former
// state stays.
void MixingCamera::Advance(float seconds, float aspect) {
  float sum = 0;
  size_t index = 0;
  for (core::Transform& child : GetTransform().Children()) {
    auto* camera = child.GetObject().Get<VirtualCamera>();
    if (!camera) continue;
    // The index moves on for disabled children too, so that weights stay with their camera.
    const float weight = GetWeight(index++);
    if (!camera->IsRunning()) continue;
    // Children without weight advance as well, so they are in place when their weight rises.
    camera->Advance(seconds, aspect);
    if (weight <= 0) continue;
    sum += weight;
    _state = sum == weight ? camera->State() : BlendStates(_state, camera->State(), weight / sum);
  }
}

}  // namespace render
