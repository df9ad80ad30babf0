/*
 * Lets a caller give each shake its own strength, which is stored as the source's gain before the
 * impulse goes out.
 */
#pragma once

#include "engine/render/rig/camera_corrections.h"

namespace presentation {

// Shakes the match camera.
class CameraImpulseSource : public render::ImpulseSource {
 public:
  CLONEABLE(CameraImpulseSource)
  void GenerateImpulseAt(float amplitude, core::Vector3 position, core::Vector3 velocity) {
    amplitudeGain = amplitude;
    ImpulseSource::GenerateImpulseAt(position, velocity);
  }
};

}  // namespace presentation
