#pragma once

#include "engine/core/quaternion.h"

namespace animation {

// A joint's place relative to its parent.
struct JointPose {
  core::Vector3 position;
  core::Quaternion rotation;
  core::Vector3 scale = core::Vector3::One;
};

inline JointPose Blend(const JointPose& a, const JointPose& b, float t) {
  return {LerpUnclamped(a.position, b.position, t), Lerp(a.rotation, b.rotation, t),
          LerpUnclamped(a.scale, b.scale, t)};
}

// The joints of a skeleton or the parts of a panel, and the numbers that a clip drives beside them.
struct Pose {
  std::vector<JointPose> joints;
  std::vector<float> values;
};

}  // namespace animation
