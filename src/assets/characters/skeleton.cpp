/*
 * Works out where all joints of a character are from a Stance, which gives little more than the
 * ends of the body. Solve lays the trunk between hips and chest, sets the head on it, and has
 * Reach bend arms and legs; for left-handed characters it mirrors the finished joints. Mix and
 * Mirrored prepare stances before that step, and Under afterwards expresses a joint relative to
 * its parent.
 */
#include "assets/characters/skeleton.h"

namespace assets {

using core::Quaternion;
using core::Vector3;

namespace {

// Metres, for a height of 1.80.
constexpr float Hip = 0.098f, Thigh = 0.395f, Shin = 0.375f, Ankle = 0.085f;
constexpr float Shoulder = 0.172f, Arm = 0.245f, Forearm = 0.225f;

struct Bone {
  std::string_view name;
  Joint parent;
};
// Indexed by Joint, so the rows must keep the order of the enum. Count as the parent marks the
// root.
constexpr std::array<Bone, JointCount> Bones{{
    {"Hips_JNT", Joint::Count},
    {"Spine0_JNT", Joint::Hips},
    {"Spine1_JNT", Joint::Spine0},
    {"Spine2_JNT", Joint::Spine1},
    {"Neck0_JNT", Joint::Spine2},
    {"Head_JNT", Joint::Neck},
    {"Jaw_JNT", Joint::Head},
    {"Hair0_JNT", Joint::Head},
    {"Hair1_JNT", Joint::Hair0},
    {"L_Eye_JNT", Joint::Head},
    {"L_Shoulder_JNT", Joint::Spine2},
    {"L_Upper_Arm_JNT", Joint::LeftShoulder},
    {"L_Lower_Arm_JNT", Joint::LeftUpperArm},
    {"L_Hand_JNT", Joint::LeftLowerArm},
    {"L_Prop_JNT", Joint::LeftHand},
    {"L_Upper_Leg_JNT", Joint::Hips},
    {"L_Lower_Leg_JNT", Joint::LeftUpperLeg},
    {"L_Foot_JNT", Joint::LeftLowerLeg},
    {"L_Toe_JNT", Joint::LeftFoot},
    {"R_Eye_JNT", Joint::Head},
    {"R_Shoulder_JNT", Joint::Spine2},
    {"R_Upper_Arm_JNT", Joint::RightShoulder},
    {"R_Lower_Arm_JNT", Joint::RightUpperArm},
    {"R_Hand_JNT", Joint::RightLowerArm},
    {"R_Prop_JNT", Joint::RightHand},
    {"R_Upper_Leg_JNT", Joint::Hips},
    {"R_Lower_Leg_JNT", Joint::RightUpperLeg},
    {"R_Foot_JNT", Joint::RightLowerLeg},
    {"R_Toe_JNT", Joint::RightFoot},
}};

// Mix reads a Stance as a plain row of floats. New float fields are mixed without further work,
// but the bits of any other type would be blended as if they were floats.
constexpr size_t StanceFloats = sizeof(Stance) / sizeof(float);
using Floats = std::array<float, StanceFloats>;

Quaternion Turned(float degrees) { return Quaternion::AngleAxis(degrees, Vector3::Up); }

// A limb of two bones.
struct Limb {
  Vector3 middle, end;
  Quaternion first, second;
};
// `bend` is the direction in which the middle joint points.
Limb Reach(Vector3 from, Vector3 to, float upper, float lower, Vector3 bend) {
  const Vector3 along = (to - from).Normalized();
  // Targets out of reach are pulled in along the same line: an arm has 0.245 + 0.225 = 0.47, so a
  // hand 0.6 away ends at about 0.4695. The lower limit keeps the division below away from zero.
  const float reach = core::Clamp(Distance(from, to), 0.05f, (upper + lower) * 0.999f);
  const Vector3 out = ProjectOnPlane(bend, along).Normalized();
  // The law of cosines gives how far along the line the middle joint sits. For a leg with a reach
  // of 0.7, x is 0.361 and the knee stands out by 0.16.
  const float x = (upper * upper - lower * lower + reach * reach) / (2 * reach);
  Limb limb{.middle = from + along * x + out * std::sqrt(std::max(0.f, upper * upper - x * x)),
            .end = from + along * reach};
  // Each bone's y axis points back to where the bone starts, and its z axis away from the bend.
  const auto turn = [&](Vector3 bone) { return Quaternion::LookRotation(ProjectOnPlane(-out, bone), -bone); };
  limb.first = turn((limb.middle - from).Normalized());
  limb.second = turn((limb.end - limb.middle).Normalized());
  return limb;
}

// Mirroring in the plane x = 0 keeps turns about x and reverses those about y and z.
Quaternion Mirrored(Quaternion q) { return {q.x, -q.y, -q.z, q.w}; }
Vector3 Mirrored(Vector3 v) { return {-v.x, v.y, v.z}; }

}  // namespace

std::string_view NameOf(Joint joint) { return Bones.at(size_t(joint)).name; }
Joint ParentOf(Joint joint) { return Bones.at(size_t(joint)).parent; }

Stance Mix(const Stance& a, const Stance& b, float t) {
  Floats from = std::bit_cast<Floats>(a);
  const Floats to = std::bit_cast<Floats>(b);
  // Angles are mixed as plain numbers: halfway between 170 and −170 is 0, not 180.
  for (size_t i = 0; i < from.size(); ++i) from[i] += (to[i] - from[i]) * t;
  return std::bit_cast<Stance>(from);
}

Stance Mirrored(const Stance& s) {
  Stance m = s;
  for (Vector3* v : {&m.hips, &m.chest, &m.racket, &m.face}) *v = Mirrored(*v);
  for (float* turn : {&m.hipsTurn, &m.chestTurn, &m.headTurn}) *turn = -*turn;
  // Reads the sides from s, since m's left side is overwritten before its right one is computed.
  for (size_t i = 0; i < 2; ++i) {
    m.feet[i] = {Mirrored(s.feet[1 - i].place), -s.feet[1 - i].turn, s.feet[1 - i].heel};
    m.hands[i] = Mirrored(s.hands[1 - i]);
    m.elbows[i] = Mirrored(s.elbows[1 - i]);
  }
  return m;
}

Skeleton Solve(const Stance& s, bool leftHanded) {
  Skeleton joints;
  const auto at = [&](Joint joint) -> JointPlace& { return joints[size_t(joint)]; };
  const Vector3 up = (s.chest - s.hips).Normalized();
  const auto trunk = [&](float turn) { return Quaternion::FromTo(Vector3::Up, up) * Turned(turn); };
  at(Joint::Hips) = {s.hips, trunk(s.hipsTurn)};
  at(Joint::Spine2) = {s.chest, trunk(s.chestTurn)};
  for (const auto& [joint, t] : {std::pair(Joint::Spine0, 1 / 3.f), {Joint::Spine1, 2 / 3.f}})
    at(joint) = {Lerp(s.hips, s.chest, t), Slerp(at(Joint::Hips).rotation, at(Joint::Spine2).rotation, t)};

  const Quaternion head = Quaternion::Euler(s.headPitch, s.headTurn, 0);
  const Vector3 neck = s.chest + up * 0.07f;
  const Vector3 skull = neck + Lerp(up, head * Vector3::Up, 0.6f) * 0.235f + head * Vector3::Forward * 0.018f;
  at(Joint::Neck) = {neck, Slerp(at(Joint::Spine2).rotation, head, 0.5f)};
  at(Joint::Head) = {skull, head};
  at(Joint::Jaw) = {skull + head * Vector3{0, -0.088f, 0.155f}, head};  // the middle of the mouth
  // A ponytail hangs beside the head, where it is visible from every side.
  at(Joint::Hair0) = {skull + head * Vector3{-0.225f, 0.130f, -0.185f}, head};
  at(Joint::Hair1) = {skull + head * Vector3{-0.275f, 0.015f, -0.225f}, head};

  for (size_t i = 0; i < 2; ++i) {
    const float side = i ? 1.f : -1.f;
    const auto own = [&](Joint left) -> JointPlace& { return at(i ? RightOf(left) : left); };
    own(Joint::LeftEye) = {skull + head * Vector3{side * 0.075f, -0.024f, 0.172f}, head};

    const Quaternion chest = at(Joint::Spine2).rotation;
    // Uses the turn without the lean, so the shoulders stay level when the trunk tilts.
    const Vector3 shoulder = s.chest + Turned(s.chestTurn) * Vector3{side * Shoulder, 0, 0};
    own(Joint::LeftShoulder) = {Lerp(s.chest, shoulder, 0.3f), chest};
    const Limb arm = Reach(shoulder, s.hands[i], Arm, Forearm, s.elbows[i]);
    own(Joint::LeftUpperArm) = {shoulder, arm.first};
    own(Joint::LeftLowerArm) = {arm.middle, arm.second};
    // Takes the limb's end rather than the wanted position, so a hand out of reach stays attached
    // to the forearm.
    own(Joint::LeftHand) = {arm.end, arm.second};
    own(Joint::LeftProp) = {
        arm.end, i ? Quaternion::LookRotation(ProjectOnPlane(s.face, s.racket), s.racket) : arm.second};

    const Stance::Foot& foot = s.feet[i];
    const float turn = foot.turn + s.hipsTurn * 0.3f;
    const Quaternion sole = Quaternion::Euler(foot.heel, turn, 0);
    const Vector3 hip = s.hips + Turned(s.hipsTurn) * Vector3{side * Hip, -0.02f, 0};
    // Raising the heel lifts the ankle: at 30° by 0.065, to 0.15 above the foot's place.
    const Vector3 ankle =
        foot.place + Vector3{0, Ankle + core::Sin(foot.heel * core::kDegreesToRadians) * 0.13f, 0};
    const Limb leg =
        Reach(hip, ankle, Thigh, Shin, Turned(turn) * Vector3::Forward + Vector3{side * 0.12f, 0, 0});
    own(Joint::LeftUpperLeg) = {hip, leg.first};
    own(Joint::LeftLowerLeg) = {leg.middle, leg.second};
    own(Joint::LeftFoot) = {leg.end, sole};
    own(Joint::LeftToe) = {leg.end + sole * Vector3{0, -0.05f, 0.1f}, sole};
  }
  if (!leftHanded) return joints;

  Skeleton mirrored;
  for (size_t i = 0; i < JointCount; ++i) {
    const auto joint = Joint(i);
    // Middle joints are mirrored in place, while left and right swap: LeftHand takes its place
    // from RightHand, and with it the racket. This relies on the enum listing the middle joints
    // first, then the left ones, then the right ones in the same order.
    const Joint other = joint < Joint::LeftEye    ? joint
                        : joint < Joint::RightEye ? RightOf(joint)
                                                  : Joint(int(joint) - RightJointOffset);
    mirrored[i] = {Mirrored(at(other).position), Mirrored(at(other).rotation)};
  }
  return mirrored;
}

JointPlace Under(const Skeleton& skeleton, Joint joint) {
  const JointPlace own = skeleton[size_t(joint)];
  const Joint parent = ParentOf(joint);
  if (parent == Joint::Count) return own;
  const JointPlace& above = skeleton[size_t(parent)];
  const Quaternion back = Inverse(above.rotation);
  // For a parent turned 90° to the right and a joint 1 m to the right of it in the character's
  // space, the position becomes 1 m straight ahead.
  return {back * (own.position - above.position), (back * own.rotation).Normalized()};
}

}  // namespace assets
