#pragma once

#include "engine/core/quaternion.h"

namespace render {

struct Lens {
  float fieldOfView = 50;  // vertical, degrees
  float nearPlane = 0.3f, farPlane = 200;
  bool orthographic = false;
  float orthographicSize = 5;
  float aspect = 1;  // of the picture; the rig sets it
};

// Where a virtual camera wants the picture taken from. Its stages set position and orientation, corrections
// are added on top and forgotten with the frame.
struct CameraState {
  core::Vector3 position, positionCorrection;
  core::Quaternion orientation, orientationCorrection;
  core::Vector3 up = core::Vector3::Up;
  Lens lens;

  core::Vector3 FinalPosition() const { return position + positionCorrection; }
  core::Quaternion FinalOrientation() const { return orientation * orientationCorrection; }
};
CameraState BlendStates(const CameraState& from, const CameraState& to, float t);

enum class CameraStage : uint8_t { Body, Aim, Noise, Finalize };

// The part of `way` that is covered after `seconds`, if 99 % of it take `damping` seconds. Negative seconds
// mean a cut: all of it.
float Damped(float way, float damping, float seconds);
core::Vector3 Damped(core::Vector3 way, float damping, float seconds);

}  // namespace render
