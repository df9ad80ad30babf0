#pragma once

#include "engine/core/behaviour.h"
#include "engine/render/rig/camera_state.h"

namespace render {

class VirtualCamera;

// Shapes what the virtual camera on its object sees. Each stage calls Make of all parts, then Correct.
class CameraPart : public core::Behaviour {
 public:
  virtual void Make(VirtualCamera& /*camera*/, CameraStage, CameraState&, float /*seconds*/) {}
  virtual void Correct(VirtualCamera& /*camera*/, CameraStage, CameraState&, float /*seconds*/) {}
};

// A place to look from. The CameraBrain shows the running one with the highest priority, the latest of
// equals.
class VirtualCamera : public core::Behaviour {
 public:
  CLONEABLE(VirtualCamera)

  int priority = 10;
  core::Ref<core::Transform> follow, lookAt;
  Lens lens;
  enum class Standby : uint8_t { Never, Always };  // whether it goes on while another one is shown
  Standby standby = Standby::Always;

  const CameraState& State() const { return _state; }
  virtual void Advance(float seconds, float aspect);  // called by the CameraBrain
  void Cut() { _isCut = true; }                       // at the next Advance, it jumps to its place

  bool IsMixed() const;  // only shown through a mixing camera above
  static std::span<VirtualCamera* const> All();
  // Grows with each camera that is enabled: the latest has the highest number.
  uint64_t Since() const { return _since; }

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnCloned(const core::Copies& copies) override;
  CameraState _state;
  bool _isCut = true;

 private:
  uint64_t _since = 0;
};

// Shows its children's views, mixed by weights.
class MixingCamera : public VirtualCamera {
 public:
  CLONEABLE(MixingCamera)

  std::vector<VirtualCamera*> Children() const;  // in their order
  float GetWeight(size_t child) const { return child < _weights.size() ? _weights[child] : 0; }
  void SetWeight(size_t child, float weight);
  void Advance(float seconds, float aspect) override;

 private:
  std::vector<float> _weights;
};

}  // namespace render
