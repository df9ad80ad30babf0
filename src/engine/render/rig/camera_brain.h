#pragma once

#include "engine/core/ease.h"
#include "engine/render/camera.h"
#include "engine/render/rig/virtual_camera.h"

namespace render {

// Moves the camera on its object to where the chosen virtual camera wants it. When the choice changes, it
// blends from one to the other.
class CameraBrain : public core::Behaviour {
 public:
  CLONEABLE(CameraBrain)

  struct Transition {
    core::Ease ease = core::Ease::InOutSine;
    float seconds = 0.6f;  // 0: a cut
  };
  Transition defaultBlend;

  static core::Event<CameraBrain&>& AnyUpdated();  // after the camera has moved

  VirtualCamera* Shown() const { return _shown.Get(); }
  bool IsBlending() const { return _left > 0; }
  Camera* Output() const;
  void Advance(float seconds);   // called in each frame; negative: all cameras jump to their places
  void Cut() { _isCut = true; }  // all cameras jump in the next frame

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  core::Ref<VirtualCamera> _shown, _from;
  CameraState _fromState, _state;
  float _seconds = 0, _left = 0;
  bool _isCut = false;
  core::Ease _ease = core::Ease::Linear;
};

}  // namespace render
