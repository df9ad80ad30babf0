/*
 * Treats the tip of each bone as a point on a damped spring, then turns the joint towards it. Add
 * keeps the joint's local rotation of that moment as the rest pose, and Solve returns to it in
 * each frame before it measures, so that swings don't add up. Bones are solved in the order of
 * Add, so a child starts from its parent's swung place.
 */
#include "engine/animation/spring_bones.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"

namespace animation {

using core::Quaternion;
using core::Vector3;

SpringBones& SpringBones::Add(core::Transform& joint, Vector3 tip) {
  _bones.push_back({&joint, tip, joint.LocalRotation()});
  return *this;
}

void SpringBones::OnCloned(const core::Copies& copies) {
  for (Bone& bone : _bones) {
    copies.Follow(bone.joint);
    bone.hasPlace = false;
  }
}

void SpringBones::Solve() {
  // Step is in seconds. A bone that moves by more than Jump metres in a frame is reset.
  constexpr float Step = 1 / 120.f, Jump = 1;
  const float seconds = std::min(core::Time::Delta(), 0.1f);
  for (Bone& bone : _bones) {
    if (!bone.joint) continue;
    bone.joint->SetLocalRotation(bone.rest);
    const Vector3 root = bone.joint->Position(), held = bone.joint->ToWorld(bone.tip);
    // Without a place yet, or after a teleport, the tip starts at rest instead of whipping across
    // the gap.
    if (!bone.hasPlace || Distance(bone.place, held) > Jump) {
      bone.place = held;
      bone.speed = {};
      bone.hasPlace = true;
    }
    const float length = Distance(root, held);
    if (length <= 0) continue;
    // Short steps keep the spring from overshooting at low frame rates: 1/60 s is done in two. The
    // 1e-6 ignores what rounding leaves over.
    for (float left = seconds; left > 1e-6f; left -= Step) {
      const float step = std::min(left, Step);
      bone.speed += ((held - bone.place) * stiffness + Vector3::Down * gravity) * step;
      bone.speed *= std::max(0.f, 1 - damping * step);
      bone.place += bone.speed * step;
    }
    const Quaternion swing = Quaternion::FromTo(held - root, bone.place - root);
    const Quaternion allowed = RotateTowards(Quaternion::Identity, swing, maxDegrees);
    // Moves the tip back to the bone's length and within maxDegrees of rest, so the next frame
    // starts from what is shown.
    bone.place = root + allowed * (held - root);
    bone.joint->SetRotation(allowed * bone.joint->Rotation());
  }
}

}  // namespace animation
