/*
 * Builds characters and their props as scene objects. CreateCharacter first makes the joints below
 * a new "Rig", then ties the animator, the hair springs and the skinned body to those same joints,
 * and finally hangs helpers and the racket on them. A left-handed look mirrors the build: it
 * selects another bind pose and controller, swaps the hands and flips the sign of x in several
 * places. The remaining Create functions wrap a single mesh in an object of its own.
 */
#include "assets/characters/character.h"

#include "assets/characters/character_controller.h"
#include "assets/characters/figure.h"
#include "assets/characters/props.h"
#include "engine/animation/animator.h"
#include "engine/animation/spring_bones.h"
#include "engine/render/renderer.h"

namespace assets {

using core::SceneObject;
using core::Transform;
using core::Vector3;

namespace {

// `place` is relative to the parent, so the helper follows that joint through every motion.
Transform& Helper(std::string name, Transform& parent, Vector3 place = {}) {
  Transform& helper = SceneObject::Create(std::move(name), &parent).GetTransform();
  helper.SetLocalPosition(place);
  return helper;
}

SceneObject& Create(render::Mesh mesh, Transform* parent) {
  // Reads the mesh's name before the next line moves the mesh away.
  SceneObject& object = SceneObject::Create(mesh.name, parent);
  object.Add<render::MeshFilter>(std::make_shared<render::Mesh>(std::move(mesh)));
  object.Add<render::MeshRenderer>(std::make_shared<render::Material>());
  return object;
}

}  // namespace

SceneObject& CreateRacket(const Look& look, Transform* parent) { return Create(MakeRacket(look), parent); }

SceneObject& CreateFingers(const Look& look, Transform* parent) { return Create(MakeFingers(look), parent); }

SceneObject& CreateProp(Prop prop, Transform* parent) { return Create(MakeProp(prop), parent); }

Joints CreateJoints(Transform& figure, bool leftHanded) {
  Transform& rig = Helper("Rig", figure);
  Joints joints;
  const Skeleton& bind = BindPose(leftHanded);
  // Parents must come before their children in Joint, because joints[above] has to be set by the
  // time a child is made. Joint::Count as the parent marks a root, which goes directly below the
  // rig.
  for (size_t i = 0; i < JointCount; ++i) {
    const Joint above = ParentOf(Joint(i));
    Transform& joint =
        Helper(std::string(NameOf(Joint(i))), above == Joint::Count ? rig : *joints[size_t(above)]);
    const JointPlace place = Under(bind, Joint(i));
    joint.SetLocalPosition(place.position);
    joint.SetLocalRotation(place.rotation);
    joints[i] = &joint;
  }
  return joints;
}

SceneObject& CreateCharacter(const Look& look, Transform* parent) {
  SceneObject& character = SceneObject::Create("Character", parent);
  const Joints joints = CreateJoints(character.GetTransform(), look.LeftHanded);
  // CreateJoints returns only the joints; the rig is found as the parent of the hips.
  Transform& rig = *joints[size_t(Joint::Hips)]->Parent();

  auto& animator = rig.GetObject().Add<animation::Animator>(MatchController(look.LeftHanded));
  using animation::HumanBone;
  for (const auto& [bone, joint] : {std::pair(HumanBone::Hips, Joint::Hips),
                                    {HumanBone::Spine, Joint::Spine0},
                                    {HumanBone::Chest, Joint::Spine1},
                                    {HumanBone::UpperChest, Joint::Spine2},
                                    {HumanBone::Neck, Joint::Neck},
                                    {HumanBone::Head, Joint::Head}})
    animator.bones[size_t(bone)] = joints[size_t(joint)];
  // Lists only the left side. The right bone is found by adding the distance between the two
  // shoulders, so HumanBone must keep that same distance for every pair in this list.
  for (const auto& [bone, joint] : {std::pair(HumanBone::LeftShoulder, Joint::LeftShoulder),
                                    {HumanBone::LeftUpperArm, Joint::LeftUpperArm},
                                    {HumanBone::LeftLowerArm, Joint::LeftLowerArm},
                                    {HumanBone::LeftHand, Joint::LeftHand},
                                    {HumanBone::LeftUpperLeg, Joint::LeftUpperLeg},
                                    {HumanBone::LeftLowerLeg, Joint::LeftLowerLeg},
                                    {HumanBone::LeftFoot, Joint::LeftFoot},
                                    {HumanBone::LeftToes, Joint::LeftToe}}) {
    animator.bones[size_t(bone)] = joints[size_t(joint)];
    animator.bones[size_t(bone) + size_t(HumanBone::RightShoulder) - size_t(HumanBone::LeftShoulder)] =
        joints[size_t(RightOf(joint))];
  }
  // Each spring needs a joint and the place of its far end. Hair0 ends where Hair1 begins; Hair1
  // has no joint after it, so TailEnd serves instead, with x mirrored for left-handed characters.
  if (look.Style == HairStyle::Tail)
    rig.GetObject()
        .Add<animation::SpringBones>()
        .Add(*joints[size_t(Joint::Hair0)], Under(BindPose(look.LeftHanded), Joint::Hair1).position)
        .Add(*joints[size_t(Joint::Hair1)], Scale(TailEnd, {look.LeftHanded ? -1.f : 1.f, 1, 1}));

  SceneObject& body = SceneObject::Create("Body", &character.GetTransform());
  auto& skin = body.Add<render::SkinnedMeshRenderer>();
  skin.sharedMesh = FigureOf(look);
  skin.localBounds = core::Bounds{{0, 0.1f, 0}, {1.2f, 1.2f, 1.2f}};
  // The bones are in the order of Joint, which the mesh's bone indices have to follow.
  skin.bones.assign(joints.begin(), joints.end());
  skin.rootBone = joints[size_t(Joint::Hips)];
  skin.SetSharedMaterial(std::make_shared<render::Material>());

  // Picks the playing side's joint from its left one: LeftProp stays for left-handed characters
  // and becomes the right one for others.
  const auto playing = [&](Joint left) { return look.LeftHanded ? left : RightOf(left); };
  Transform& prop = *joints[size_t(playing(Joint::LeftProp))];
  // The racket hangs on this helper rather than on the joint, so the helper can move without
  // taking the IK targets beside it along.
  Transform& hold = Helper("RacketSceneOffset_U", prop);
  Helper("RacketStrokeIK_U", prop, {0, RacketMiddle, 0});
  Helper("NonDominantHandIKTarget_U", prop, {0, 0.13f, 0});  // on the grip, above the playing hand
  // Hangs on the rig and not on a joint, so the target stays put when the body bends. It lies on
  // the playing side: x is 0.9 for right-handed characters, -0.9 for left-handed ones.
  Helper("StrokeIKTarget_U", rig, {look.LeftHanded ? -0.9f : 0.9f, 1, 0.3f});
  for (const bool right : {false, true}) {
    const auto own = [&](Joint left) { return right ? RightOf(left) : left; };
    const std::string side = right ? "R_" : "L_";
    // The goals hang on the chest, so they turn with the upper body and not with the arm that they
    // steer.
    Helper(side + "ArmBendGoal_U", *joints[size_t(Joint::Spine2)], {right ? 0.6f : -0.6f, -0.45f, -0.35f});
    Helper(side + "WristBand_U", *joints[size_t(own(Joint::LeftLowerArm))], {0, -0.16f, 0});
  }
  Helper("BallOnHips_U", *joints[size_t(Joint::Hips)], {look.LeftHanded ? -0.215f : 0.215f, -0.05f, 0.03f});
  // The ball belongs in the hand without the racket, the opposite choice to `playing`.
  Helper("Ball_JNT", *joints[size_t(look.LeftHanded ? Joint::RightHand : Joint::LeftHand)],
         {0, -0.07f, 0.03f});

  CreateRacket(look, &hold);
  return character;
}

}  // namespace assets
