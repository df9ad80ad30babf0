#pragma once

#include "engine/render/rig/virtual_camera.h"

namespace render {

// Parts that aim a virtual camera.

// Turns the camera so that the target appears at a place on the screen, 0 to 1 from the upper left.
class Composer : public CameraPart {
 public:
  CLONEABLE(Composer)
  float screenX = 0.5f, screenY = 0.5f;
  float damping = 0.2f;  // seconds
  void Make(VirtualCamera&, CameraStage, CameraState&, float seconds) override;

 protected:
  void Aim(CameraState& state, core::Vector3 target, float seconds);

 private:
  core::Quaternion _orientation;
};

// Makes several targets one: its object is placed in their weighted middle.
class TargetGroup : public core::Behaviour {
 public:
  CLONEABLE(TargetGroup)
  struct Target {
    core::Ref<core::Transform> target;
    float weight = 1, radius = 0;
  };
  std::vector<Target> targets;
  bool IsEmpty() const;
  void Place();  // called by GroupComposer before it aims

 protected:
  void OnCloned(const core::Copies& copies) override;
};

// Looks at a group and steps back until all of its targets are in the picture, or comes closer.
class GroupComposer : public Composer {
 public:
  CLONEABLE(GroupComposer)
  float framingSize = 0.88f;                        // share of the picture that the group may fill
  float minimumDistance = 5, maximumDistance = 24;  // from the group's middle
  float framingDamping = 2;                         // seconds
  void Make(VirtualCamera&, CameraStage, CameraState&, float seconds) override;

 private:
  float _distance = 0;
};

}  // namespace render
