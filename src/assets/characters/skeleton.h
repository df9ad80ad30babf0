#pragma once

#include "engine/core/quaternion.h"

namespace assets {

// The joints of every character.
enum class Joint : uint8_t {
  Hips,
  Spine0,
  Spine1,
  Spine2,
  Neck,
  Head,
  Jaw,
  Hair0,
  Hair1,
  LeftEye,
  LeftShoulder,
  LeftUpperArm,
  LeftLowerArm,
  LeftHand,
  LeftProp,
  LeftUpperLeg,
  LeftLowerLeg,
  LeftFoot,
  LeftToe,
  RightEye,
  RightShoulder,
  RightUpperArm,
  RightLowerArm,
  RightHand,
  RightProp,
  RightUpperLeg,
  RightLowerLeg,
  RightFoot,
  RightToe,
  Count
};
inline constexpr size_t JointCount = size_t(Joint::Count);
constexpr int RightJointOffset =
    int(Joint::RightEye) - int(Joint::LeftEye);  // from a left joint to its right one
constexpr Joint RightOf(Joint left) { return Joint(int(left) + RightJointOffset); }

std::string_view NameOf(Joint joint);  // the name of the joint's scene object
Joint ParentOf(Joint joint);           // Count for the hips

// A pose, described by where the ends of the body are, in the character's own space (x to the right, z
// forward). Knees and elbows follow from them. It has only numbers, so that poses can be mixed.
struct Stance {
  core::Vector3 hips{0, 0.872f, 0}, chest{0, 1.275f, 0};
  float hipsTurn = 0, chestTurn = 0;  // degrees
  struct Foot {
    core::Vector3 place;
    float turn = 0, heel = 0;  // degrees: to the right from straight ahead; how far the heel is up
  };
  std::array<Foot, 2> feet{{{{-0.125f, 0, 0}, -10, 0}, {{0.125f, 0, 0}, 10, 0}}};  // left, right
  std::array<core::Vector3, 2> hands{{{-0.335f, 0.89f, 0.05f}, {0.335f, 0.90f, 0.08f}}};
  std::array<core::Vector3, 2> elbows{{{-0.8f, -0.6f, -0.6f}, {0.8f, -0.6f, -0.6f}}};  // where they point
  core::Vector3 racket{0.25f, -0.62f, 0.75f}, face{1, 0, 0.2f};  // along the racket, and out of its strings
  float headTurn = 0, headPitch = 0;                             // from straight ahead; down is positive
  float smile = 1;                                               // 0: a small, flat mouth
};

// Weights may lie outside 0 to 1.
Stance Mix(const Stance& a, const Stance& b, float t);
Stance Mirrored(const Stance& stance);

struct JointPlace {
  core::Vector3 position;
  core::Quaternion rotation;
};
using Skeleton = std::array<JointPlace, JointCount>;

// Returns all joints in the character's space. Left-handed characters hold the racket in the left hand and
// move like a mirror image.
Skeleton Solve(const Stance& stance, bool leftHanded = false);
JointPlace Under(const Skeleton& skeleton, Joint joint);  // relative to the joint's parent

}  // namespace assets
