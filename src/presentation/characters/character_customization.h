#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/name_id.h"

namespace animation {
class Animator;
}
namespace assets {
struct Look;
}
namespace render {
class SkinnedMeshRenderer;
}

namespace presentation {

class CharacterEventAnimationBroadcast;
class GhostEffectVisual;
class RacketAssembler;
class RacketVfxCustomization;

// A character's model anywhere in the game: its joints by name, and what it wears and holds.
class CharacterCustomization : public core::Behaviour {
 public:
  // A character with its own racket, not yet part of a match.
  static CharacterCustomization& Create(const assets::Look& look, core::Transform* parent = nullptr);
  CLONEABLE(CharacterCustomization)

  // Changes into other clothes, shoes, bands, racket and strings of the same character.
  void Wear(const assets::Look& look);

  bool LeftHanded = false;
  core::Ref<core::Transform> RigRoot, RacketParent, WristParent, HeadGizmo;
  core::Ref<core::Transform> BallSlotOnHand, BallSlotOnLeaveHand, BallSlotOnHips;
  float BallSlotOffset = 0.07f;
  float UIHeightAdjust = 0;  // metres by which screens lift it
  core::Ref<animation::Animator> Animator;
  core::Ref<render::SkinnedMeshRenderer> CurrentBodyMeshRenderer;
  core::Ref<RacketAssembler> CurrentRacketAssembler;
  core::Ref<RacketVfxCustomization> CurrentRacketVfxCustomization;
  core::Ref<CharacterEventAnimationBroadcast> EventAnimationBroadcast;

  // Joints. Asking for one that the model lacks throws, except for the head.
  void ScanForBones();
  core::Transform& Bone(std::string_view name) const;
  core::Transform* HeadJoint() const;
  std::array<core::Transform*, 2> GetToes() const;  // right, left
  core::Transform& GetStrokeIKTarget() const { return Bone("StrokeIKTarget_U"); }
  core::Transform& GetRacketStrokeTarget() const { return Bone("RacketStrokeIK_U"); }
  core::Transform& GetNonDominantHandDoubleHandedIKTarget() const {
    return Bone("NonDominantHandIKTarget_U");
  }
  core::Transform& GetNonDominantHand() const { return GetArmChain(false).hand; }
  struct ArmChain {
    core::Transform &chest, &shoulder, &upperArm, &forearm, &hand, &bendGoal;
  };
  ArmChain GetArmChain(bool dominantHand) const;

  // Attaches separately made skinned meshes to this character's skeleton, by the names of their bones, and
  // removes their own skeleton. They are visible whenever the body is.
  core::SceneObject& AttachSkinnedMeshes(core::SceneObject& model);

  // Leaves after-images of the body for as long as a run to a ball takes. Only some strings have this effect.
  void RunGhostEffect(float seconds);
  void RunSignatureMoveGhostEffect(float seconds);

  void DisableTaunt();
  void DisableMenuBall();     // and anything else on the character's hips
  void DisableSpringBones();  // hair hangs still
  void ToggleStringVFX(bool enabled);
  void ToggleShadow(bool enabled);
  void SetVisible(bool value);

 protected:
  void Awake() override { ScanForBones(); }
  void Update() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  void WearStrings(const assets::Look& look);

  // The visual is created when it is first needed. Most matches never need it.
  struct Ghosts {
    std::string paint;  // empty: none
    core::Ref<GhostEffectVisual> visual;
  };
  void Run(Ghosts& ghosts, float seconds);
  void Change(Ghosts& ghosts, const std::string& paint);

  std::unordered_map<core::NameId, core::Ref<core::Transform>> _bones;
  Ghosts _ghostEffectVisual, _signatureMoveGhostVFX;
  bool _tauntDisabled = false;
};

}  // namespace presentation
