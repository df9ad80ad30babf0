/*
 * Assembles a playable character from a look, and later changes its clothes, racket and effects.
 * Create indexes the transforms by name, and the attachment points, the arm chain and the meshes
 * attached later are all resolved through that index. It must therefore be filled before the first
 * lookup, and again in a clone. Ghost effects are kept as a paint name until they first run, and a
 * change of paint discards what was built for the old one.
 */
#include "presentation/characters/character_customization.h"

#include "assets/characters/character.h"
#include "assets/characters/figure.h"
#include "assets/characters/skeleton.h"
#include "engine/animation/animator.h"
#include "engine/animation/spring_bones.h"
#include "engine/core/error.h"
#include "engine/render/effects.h"
#include "presentation/animation/animator_hash.h"
#include "presentation/ball/ghost_effect.h"
#include "presentation/characters/character_event_animation_broadcast.h"
#include "presentation/characters/racket_assembler.h"
#include "presentation/characters/racket_vfx_customization.h"

namespace presentation {

using assets::Joint;
using core::Transform;

namespace {

RacketVfxCustomization& AddStrings(Transform& middle) {
  core::SceneObject& object = core::SceneObject::Create("Strings", &middle);
  auto& trail = object.Add<render::TrailRenderer>();
  trail.time = 0.14f;
  trail.startWidth = 0.02f;
  trail.endWidth = 0.2f;
  trail.isRounded = true;
  // The trail starts switched off, so it draws nothing until something enables it.
  trail.SetEnabled(false);
  auto& strings = object.Add<RacketVfxCustomization>();
  strings.TrailRenderer = &trail;
  return strings;
}

}  // namespace

CharacterCustomization& CharacterCustomization::Create(const assets::Look& look, Transform* parent) {
  core::SceneObject& character = assets::CreateCharacter(look, parent);
  auto& custom = character.Add<CharacterCustomization>();
  custom.ScanForBones();  // also needed where the character isn't awake yet
  custom.LeftHanded = look.LeftHanded;
  custom.UIHeightAdjust = look.UIHeightAdjust;
  custom.Animator = character.GetInChildren<animation::Animator>(core::Including::Inactive);
  custom.RigRoot = &custom.Animator->GetTransform();
  custom.CurrentBodyMeshRenderer =
      character.GetInChildren<render::SkinnedMeshRenderer>(core::Including::Inactive);
  // Bone throws if the name is missing, so a character without one of these joints fails here and
  // not later in play. The head is the exception and may be null.
  custom.RacketParent = &custom.Bone("RacketSceneOffset_U");
  custom.WristParent = &custom.Bone(look.LeftHanded ? "L_WristBand_U" : "R_WristBand_U");
  custom.HeadGizmo = custom.HeadJoint();
  custom.BallSlotOnHand = custom.BallSlotOnLeaveHand = &custom.Bone("Ball_JNT");
  custom.BallSlotOnHips = &custom.Bone("BallOnHips_U");
  custom.EventAnimationBroadcast = &custom.RigRoot->GetObject().Add<CharacterEventAnimationBroadcast>();
  custom.CurrentRacketAssembler = &custom.Bone("Racket").GetObject().Add<RacketAssembler>();
  custom.CurrentRacketAssembler->SetShimmering(look.FrameShimmers);
  custom.CurrentRacketVfxCustomization = &AddStrings(custom.GetRacketStrokeTarget());
  // CreateCharacter already got the look, so what is left are the strings added above and the
  // ghosts' paints.
  custom.WearStrings(look);
  return custom;
}

// Changes what is worn on the existing skeleton. Handedness, wrist parent, UI height and the
// frame's shimmer stay as Create set them, so a look that differs in those needs a new character.
void CharacterCustomization::Wear(const assets::Look& look) {
  CurrentBodyMeshRenderer->sharedMesh = assets::FigureOf(look);
  CurrentRacketAssembler->Wear(look);
  WearStrings(look);
}

void CharacterCustomization::WearStrings(const assets::Look& look) {
  CurrentRacketVfxCustomization->Wear(look);
  Change(_ghostEffectVisual, look.StringGhost);
  Change(_signatureMoveGhostVFX, look.MoveGhost);
}

// If several objects have the same name, the first one counts.
void CharacterCustomization::ScanForBones() {
  // Cleared first, because emplace keeps an existing entry and would leave names bound to earlier
  // transforms.
  _bones.clear();
  for (core::SceneObject* object : GetObject().Tree()) _bones.emplace(object->name, &object->GetTransform());
}

// For joints the character can't do without: an unknown name throws instead of giving null.
Transform& CharacterCustomization::Bone(std::string_view name) const {
  const auto found = _bones.find(name);
  if (found == _bones.end()) throw core::OutOfRange("the character has no joint " + std::string(name));
  return *found->second;
}

Transform* CharacterCustomization::HeadJoint() const {
  const auto found = _bones.find(NameOf(Joint::Head));
  return found == _bones.end() ? nullptr : found->second.Get();
}

std::array<Transform*, 2> CharacterCustomization::GetToes() const {
  return {&Bone(NameOf(Joint::RightToe)), &Bone(NameOf(Joint::LeftToe))};
}

CharacterCustomization::ArmChain CharacterCustomization::GetArmChain(bool dominantHand) const {
  // Equal values mean the left arm: a left-hander's dominant hand, or a right-hander's other hand
  // (false == false). A right-hander's dominant hand gives false and so the right arm.
  const bool isLeft = LeftHanded == dominantHand;
  const auto joint = [&](Joint left) -> Transform& { return Bone(NameOf(isLeft ? left : RightOf(left))); };
  return {Bone(NameOf(Joint::Spine2)), joint(Joint::LeftShoulder),
          joint(Joint::LeftUpperArm),  joint(Joint::LeftLowerArm),
          joint(Joint::LeftHand),      Bone(isLeft ? "L_ArmBendGoal_U" : "R_ArmBendGoal_U")};
}

// Moves the model's skinned meshes to a new object beside the body and binds them to this
// character's bones by name, so that they follow its animation. What remains of the model is
// destroyed, so callers should go on with the returned object.
core::SceneObject& CharacterCustomization::AttachSkinnedMeshes(core::SceneObject& model) {
  const render::SkinnedMeshRenderer& body = *CurrentBodyMeshRenderer;
  core::SceneObject& attached = core::SceneObject::Create(model.name, body.GetTransform().Parent());
  attached.layer = body.GetObject().layer;
  for (auto* mesh : model.GetAllInChildren<render::SkinnedMeshRenderer>(core::Including::Inactive)) {
    mesh->GetTransform().SetParent(&attached.GetTransform(), false);
    for (auto& bone : mesh->bones) {  // a bone missing here becomes null, so that others keep their places
      const auto found = bone ? _bones.find(bone->GetObject().name) : _bones.end();
      bone = found == _bones.end() ? nullptr : found->second;
    }
    // Root bone and bounds are both taken from the body, so that they match each other and the
    // skeleton the mesh now uses.
    mesh->rootBone = body.rootBone;
    mesh->localBounds = body.localBounds;
  }
  // If the model's own root carried a skinned mesh, it now sits below the new object, and
  // destroying it would take that mesh along.
  if (!model.GetTransform().IsChildOf(attached.GetTransform())) model.DestroyNow();
  return attached;
}

void CharacterCustomization::RunGhostEffect(float seconds) { Run(_ghostEffectVisual, seconds); }

void CharacterCustomization::RunSignatureMoveGhostEffect(float seconds) {
  Run(_signatureMoveGhostVFX, seconds);
}

void CharacterCustomization::Run(Ghosts& ghosts, float seconds) {
  // An empty paint name means that the look has no such ghost.
  if (ghosts.paint.empty()) return;
  // Built on the first run and reused afterwards. The two kinds of ghost each get their own
  // component on the body's object.
  if (!ghosts.visual) {
    ghosts.visual = &CurrentBodyMeshRenderer->GetObject().Add<GhostEffectVisual>();
    ghosts.visual->Setup(GhostEffectData::Of(assets::PaintNamed(ghosts.paint).lit), *CurrentBodyMeshRenderer);
  }
  ghosts.visual->Run(seconds);
}

void CharacterCustomization::Change(Ghosts& ghosts, const std::string& paint) {
  // Wearing the same paint again keeps the component that is already built.
  if (ghosts.paint == paint) return;
  if (ghosts.visual) ghosts.visual->GetObject().Remove(*ghosts.visual);
  // The null makes the next Run build a component with the new paint.
  ghosts = {paint, nullptr};
}

// Update repeats this, because animators forget their parameters while they are switched off.
void CharacterCustomization::DisableTaunt() {
  _tauntDisabled = true;
  Animator->SetBool(AnimatorHash::Player::Neutral, true);
}

void CharacterCustomization::Update() {
  if (_tauntDisabled) DisableTaunt();
}

// Switches off the whole slot, so whatever hangs below it disappears as well.
void CharacterCustomization::DisableMenuBall() { BallSlotOnHips->GetObject().SetActive(false); }

void CharacterCustomization::ToggleStringVFX(bool enabled) {
  CurrentRacketVfxCustomization->GetObject().SetActive(enabled);
}

void CharacterCustomization::DisableSpringBones() {
  for (auto* hair : GetObject().GetAllInChildren<animation::SpringBones>()) hair->SetEnabled(false);
}

// Covers inactive objects too, so that a part switched on later has the same setting. Trails are
// neither kind of mesh and keep theirs.
void CharacterCustomization::ToggleShadow(bool enabled) {
  for (auto* mesh : GetObject().GetAllInChildren<render::SkinnedMeshRenderer>(core::Including::Inactive))
    mesh->castShadows = enabled;
  for (auto* mesh : GetObject().GetAllInChildren<render::MeshRenderer>(core::Including::Inactive))
    mesh->castShadows = enabled;
}

// Switches the renderers and not their objects, so animation and behaviours go on while the
// character is hidden. Passing true enables all these meshes, including any that were disabled one
// by one before.
void CharacterCustomization::SetVisible(bool value) {
  for (auto* mesh : GetObject().GetAllInChildren<render::SkinnedMeshRenderer>(core::Including::Inactive))
    mesh->SetEnabled(value);
  for (auto* mesh : GetObject().GetAllInChildren<render::MeshRenderer>(core::Including::Inactive))
    mesh->SetEnabled(value);
}

// The copied references still point into the original character, so each is redirected to its
// counterpart in the clone.
void CharacterCustomization::OnCloned(const core::Copies& copies) {
  for (auto* transform : {&RigRoot, &RacketParent, &WristParent, &HeadGizmo, &BallSlotOnHand,
                          &BallSlotOnLeaveHand, &BallSlotOnHips})
    copies.Follow(*transform);
  copies.Follow(Animator);
  copies.Follow(CurrentBodyMeshRenderer);
  copies.Follow(CurrentRacketAssembler);
  copies.Follow(EventAnimationBroadcast);
  // The paint names stay, so the clone builds its own ghosts when they first run.
  _ghostEffectVisual.visual = _signatureMoveGhostVFX.visual = nullptr;
  copies.Follow(CurrentRacketVfxCustomization);
  // The index is filled from the clone's own tree; otherwise lookups would return the original's
  // joints.
  ScanForBones();
}

}  // namespace presentation
