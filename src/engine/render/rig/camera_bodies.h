#pragma once

#include "engine/render/rig/virtual_camera.h"

namespace render {

// Camera parts that decide where a virtual camera stands.

// Keeps an offset from what the camera follows, turned with it about the vertical.
class Transposer : public CameraPart {
 public:
  CLONEABLE(Transposer)
  core::Vector3 followOffset{0, 7, -5};
  float damping = 0.5f;  // seconds
  void Make(VirtualCamera&, CameraStage, CameraState&, float seconds) override;

 protected:
  virtual core::Quaternion Heading(const core::Transform& follow) const;

 private:
  core::Vector3 _position;
};

// Like Transposer, but the offset is turned by `heading` + `bias`, whichever way the target faces.
class OrbitalTransposer : public Transposer {
 public:
  CLONEABLE(OrbitalTransposer)
  float heading = 0, bias = 0;  // degrees
 protected:
  core::Quaternion Heading(const core::Transform& follow) const override;
};

// A smooth curve through points in its object's space.
class DollyPath : public core::Behaviour {
 public:
  CLONEABLE(DollyPath)
  std::vector<core::Vector3> points;
  bool isLooped = false;
  core::Vector3 At(float position) const;  // 0 is the first point, 1 the second one
  float Last() const { return float(isLooped ? points.size() : points.empty() ? 0 : points.size() - 1); }
};

class TrackedDolly : public CameraPart {
 public:
  CLONEABLE(TrackedDolly)
  core::Ref<DollyPath> path;
  float position = 0;
  float damping = 0;
  void Make(VirtualCamera&, CameraStage, CameraState&, float seconds) override;

 protected:
  void OnCloned(const core::Copies& copies) override;

 private:
  float _position = 0;
};

}  // namespace render
