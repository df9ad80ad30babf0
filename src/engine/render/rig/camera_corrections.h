#pragma once

#include "engine/core/rect.h"
#include "engine/render/rig/virtual_camera.h"

namespace render {

// A box in its object's space that cameras may stay in.
class CameraVolume : public core::Behaviour {
 public:
  CLONEABLE(CameraVolume)
  core::Bounds box;
  core::Vector3 Nearest(core::Vector3 point) const;
};

// Keeps the camera inside a volume.
class CameraConfiner : public CameraPart {
 public:
  CLONEABLE(CameraConfiner)
  core::Ref<CameraVolume> volume;
  void Correct(VirtualCamera&, CameraStage, CameraState&, float seconds) override;

 protected:
  void OnCloned(const core::Copies& copies) override;
};

// Shakes all cameras that have an ImpulseListener: a push that swings and dies away.
class ImpulseSource : public core::Behaviour {
 public:
  CLONEABLE(ImpulseSource)
  float amplitudeGain = 1;
  float metres = 0.15f;  // at gain 1 and a speed of 1
  float seconds = 0.25f;
  float swings = 3;
  float radius = 100;  // in metres; beyond it, the push fades to nothing at twice the distance
  void GenerateImpulseAt(core::Vector3 position, core::Vector3 velocity) const;
};

class ImpulseListener : public CameraPart {
 public:
  CLONEABLE(ImpulseListener)
  float gain = 1;
  void Correct(VirtualCamera&, CameraStage, CameraState&, float seconds) override;
};

}  // namespace render
