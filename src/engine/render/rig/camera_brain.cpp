/*
 * Picks the virtual camera that controls a Camera and blends when the choice changes. One step per
 * frame advances the enabled brains. A brain advances the virtual cameras in use before it reads
 * their states, then writes position, rotation and lens to its object and announces the update.
 */
#include "engine/render/rig/camera_brain.h"

#include "engine/animation/steps.h"
#include "engine/core/frame.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace render {

namespace {
animation::Running<CameraBrain>& RunningBrains() {
  static auto& running = *new animation::Running<CameraBrain>;
  return running;
}
}  // namespace

core::Event<CameraBrain&>& CameraBrain::AnyUpdated() {
  static core::Event<CameraBrain&> event;
  return event;
}

void CameraBrain::OnEnable() {
  animation::Steps::Get();  // registers its steps first: cameras follow corrected poses
  static const core::Connection step = core::Frame::Add(core::Phase::Camera, "camera rig", [] {
    RunningBrains().ForEach([](CameraBrain& brain) { brain.Advance(core::Time::Delta()); });
  });
  RunningBrains().Add(*this);
}

void CameraBrain::OnDisable() {
  RunningBrains().Remove(*this);
  // With no shown camera, the next one picked counts as the first and appears without a blend.
  _shown = nullptr;
  _left = 0;
}

Camera* CameraBrain::Output() const { return GetObject().Get<Camera>(); }

void CameraBrain::Advance(float seconds) {
  Camera* camera = Output();
  if (!camera) return;
  VirtualCamera* best = nullptr;
  for (VirtualCamera* one : VirtualCamera::All())
    if (!one->IsMixed() &&
        (!best || std::pair(one->priority, one->Since()) > std::pair(best->priority, best->Since())))
      best = one;
  if (!best) return;
  // -1 marks a cut: it ends a running blend and is passed on to the virtual cameras. The flag
  // stays set while there is no camera to show.
  if (std::exchange(_isCut, false)) seconds = -1;
  if (seconds < 0) _left = 0;

  if (best != _shown.Get()) {
    const bool isFirst = !_shown;
    // IsBlending has to be asked here, before `_left` is set for the new blend.
    _from = IsBlending() ? nullptr : _shown.Get();  // an interrupted blend goes on from its last state
    _fromState = _state;
    _seconds = _left = isFirst || seconds < 0 ? 0 : defaultBlend.seconds;
    _ease = defaultBlend.ease;
    _shown = best;
    // Such a camera isn't advanced while unseen, so the state it kept may be old.
    if (best->standby == VirtualCamera::Standby::Never) best->Cut();
  }
  for (VirtualCamera* one : VirtualCamera::All()) {
    const bool isSeen = one == best || (IsBlending() && one == _from.Get());
    if (!one->IsMixed() && (isSeen || one->standby == VirtualCamera::Standby::Always))
      one->Advance(seconds, camera->Aspect());
  }

  // In a blend of 2 seconds, `_left` is 1.5 after 0.5 seconds and the ease is evaluated at 0.25.
  // The inner clamp keeps the -1 of a cut from adding time.
  _left = std::max(0.f, _left - std::max(0.f, seconds));
  _state = best->State();
  if (IsBlending())
    _state =
        BlendStates(_from ? _from->State() : _fromState, _state, core::Evaluate(_ease, 1 - _left / _seconds));
  core::Transform& place = GetTransform();
  place.SetPosition(_state.FinalPosition());
  place.SetRotation(_state.FinalOrientation());
  camera->fieldOfView = _state.lens.fieldOfView;
  camera->nearPlane = _state.lens.nearPlane;
  camera->farPlane = _state.lens.farPlane;
  camera->orthographic = _state.lens.orthographic;
  camera->orthographicSize = _state.lens.orthographicSize;
  AnyUpdated()(*this);
}

}  // namespace render
