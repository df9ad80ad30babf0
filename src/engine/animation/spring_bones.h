#pragma once

#include "engine/animation/constraint.h"

namespace animation {

// Joints that lag behind their parents and swing after them: hair, ribbons, cloth. Springs pull them back.
class SpringBones : public Constraint {
 public:
  CLONEABLE(SpringBones)

  float stiffness = 90;  // of the spring, 1/s²
  float damping = 9;     // 1/s
  float gravity = 6;     // m/s²
  float maxDegrees = 65;

  // Parents must be added before their children. `tip` is the end that swings, in the joint's space.
  SpringBones& Add(core::Transform& joint, core::Vector3 tip);
  void Solve() override;

 protected:
  void OnCloned(const core::Copies& copies) override;

 private:
  struct Bone {
    core::Ref<core::Transform> joint;
    core::Vector3 tip;
    core::Quaternion rest;  // relative to its parent
    core::Vector3 place, speed;
    bool hasPlace = false;
  };
  std::vector<Bone> _bones;
};

}  // namespace animation
