#include "presentation/characters/character_gameplay_visual.h"

#include "assets/characters/motions.h"
#include "engine/animation/foot_lock.h"
#include "engine/core/random.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/particles.h"
#include "presentation/characters/character_customization.h"
#include "presentation/characters/character_gameplay_dominant_hand_ik.h"
#include "presentation/characters/character_gameplay_non_dominant_hand_ik.h"
#include "presentation/characters/racket_vfx_customization.h"

namespace presentation {

using assets::Joint;
using core::Vector3;

namespace {

void AddFooting(CharacterCustomization& custom) {
  auto& footing = custom.RigRoot->GetObject().Add<animation::FootLock>();
  for (const int side : {0, assets::RightJointOffset}) {
    const auto joint = [&](Joint left) { return &custom.Bone(NameOf(Joint(int(left) + side))); };
    footing.Add({joint(Joint::LeftUpperLeg), joint(Joint::LeftLowerLeg), joint(Joint::LeftFoot),
                 joint(Joint::LeftToe)});
  }
}

}  // namespace

CharacterGameplayVisual& CharacterGameplayVisual::Create(
    const assets::Look& look, int playerId, std::shared_ptr<const match::AnimationMetadata> metadata,
    core::Transform* parent) {
  CharacterCustomization& custom = CharacterCustomization::Create(look, parent);
  auto& visual = custom.GetObject().Add<CharacterGameplayVisual>();
  visual.Setup(custom, std::move(metadata));
  visual.SetPlayerId(playerId);
  AddFooting(custom);
  custom.GetObject().Add<CharacterGameplayDominantHandIK>().Setup(custom);
  custom.GetObject().Add<CharacterGameplayNonDominantHandIK>().Setup(custom);
  return visual;
}

void CharacterGameplayVisual::Setup(CharacterCustomization& custom,
                                    std::shared_ptr<const match::AnimationMetadata> metadata) {
  _customization = &custom;
  _animationMetadata = std::move(metadata);
  _animator = custom.Animator;
  _animator->ClipEventReached.Add<&CharacterGameplayVisual::OnAnimation>(this);
  SetLeftHanded(custom.LeftHanded);

  _ballSlotOnHand = custom.BallSlotOnHand;
  _bounceLeaveContact = custom.BallSlotOnLeaveHand;
  _ballSlotOffset = custom.BallSlotOffset;
  _headSpine = custom.HeadGizmo;
  _headJoint = custom.HeadJoint();
  _rootJoint = custom.RigRoot;
  _leftHandJoint = &custom.Bone(NameOf(Joint::LeftHand));
  _rightHandJoint = &custom.Bone(NameOf(Joint::RightHand));
  _hipJoint = &custom.Bone(NameOf(Joint::Hips));
  const auto toes = custom.GetToes();
  _toes = {toes[0], toes[1]};
}

void CharacterGameplayVisual::OnAnimation(const animation::ClipEvent& event) {
  if (event.name == "Footstep") StepEvent(GetObject(), _playerId);
}

Vector3 CharacterGameplayVisual::GetBallSlotOnHand() const {
  return _ballSlotOnHand->Position() - _ballSlotOnHand->Up() * _ballSlotOffset;
}

Vector3 CharacterGameplayVisual::GetBounceLeaveContact() const {
  return _bounceLeaveContact->Position() - _ballSlotOnHand->Up() * _ballSlotOffset;
}

// --- Movement

void CharacterGameplayVisual::Awake() { _lastPosition = GetTransform().Position(); }

void CharacterGameplayVisual::LateUpdate() {
  const float seconds = core::Time::Delta();
  if (seconds <= 0) return;  // time stands still
  // In metres. A character that has moved farther in one frame was placed there and didn't walk.
  const float farthest = std::max(0.5f, 10 * seconds);
  const Vector3 position = GetTransform().Position();
  Vector3 way = position - std::exchange(_lastPosition, position);
  if (way.Magnitude() > farthest) way = {};
  _lastFramePositionDelta = way.Magnitude();
  for (int32_t left = std::max(1, core::RoundToInt32(seconds * 60)); left > 0; --left) {
    _velocities[_nextVelocity] = way / seconds;
    _nextVelocity = (_nextVelocity + 1) % Samples;
  }

  // Steps go in the direction of the real movement, whichever way the character faces. Fast ones are full
  // strides.
  const Vector3 pace = MeanVelocity() / assets::Motions::WalkSpeed, stride = ClampMagnitude(pace, 1);
  Set(Player::Pace, pace.Magnitude());
  Set(Player::WalkSpeed, std::max(1.f, pace.Magnitude()));
  Set(Player::WalkRight, Dot(stride, GetTransform().Right()) * _leftHandedSign);
  Set(Player::WalkForward, Dot(stride, GetTransform().Forward()));
}

Vector3 CharacterGameplayVisual::MeanVelocity() const {
  return std::accumulate(_velocities.begin(), _velocities.end(), Vector3()) / Samples;
}

float CharacterGameplayVisual::MovementSpeed() const {
  return _animator->GetFloat(Get(Player::SideStepping) ? Player::SideWalkSpeed : Player::RunSpeed);
}

void CharacterGameplayVisual::SetRunSpeed(float maxCurrentMovementSpeed, bool isRunningBackwards) {
  float sum = 0;
  for (const Vector3 velocity : _velocities) sum += velocity.Magnitude();
  Set(Player::RunSpeed, sum / Samples / maxCurrentMovementSpeed * (isRunningBackwards ? -1 : 1));
}

void CharacterGameplayVisual::SetSideWalkSpeed(float maxCurrentMovementSpeed, Vector3 right) {
  Set(Player::SideWalkSpeed, Dot(MeanVelocity(), right) / maxCurrentMovementSpeed * _leftHandedSign);
}

void CharacterGameplayVisual::SetStamina(float stamina) {
  Set(Player::Stamina, stamina);
  _animator->SetLayerWeight(AnimatorHash::AdditiveLayer, core::Clamp(1 - stamina, 0, 0.5f));
}

void CharacterGameplayVisual::SetIdleIndex(bool closeToNet, bool isServiceReceiver, bool isService) {
  using enum AnimatorHash::IdleIndex;
  const auto index = isServiceReceiver ? Idle_Receiver
                     : isService       ? Idle_Service
                     : closeToNet      ? Idle_CloseToNet
                                       : Idle_InGame;
  Set(Player::IdleIndex, float(index));
}

void CharacterGameplayVisual::SetLeftHanded(bool value) {
  _leftHandedSign = value ? -1.f : 1.f;
  Set(Player::LeftHanded, value);
  Set(Player::LeftHandedFloat, _leftHandedSign);
}

void CharacterGameplayVisual::SetRandomSeed(int value) {
  _animator->SetInt(Player::Random, core::SeededRandom(value).Next() % 100);
}

// --- Resets

void CharacterGameplayVisual::ResetStrokeParameters() {
  for (const core::NameId name :
       {Player::Prepare, Player::Swing, Player::Optimal, Player::Far, Player::SuperFar})
    Set(name, false);
  SetAnimationSpeedMultiplier(1);
  ResetStrokeTypeTriggers();
}

void CharacterGameplayVisual::ResetStrokeTypeTriggers() {
  for (const core::NameId name :
       {Player::Weak, Player::Medium, Player::Strong, Player::SuperStrong, Player::Body,
        Player::ForehandGroundStroke, Player::BackhandGroundStroke, Player::ForehandVolley,
        Player::BackhandVolley, Player::Serve, Player::UnderarmServe, Player::SmashForehand,
        Player::SmashBackhand, Player::SmashStepBack, Player::Smash360, Player::LowBall})
    Set(name, false);
}

// Resets only the parameters. The animator keeps its state, so that transitions lead on without a jump.
void CharacterGameplayVisual::ResetAnimatorParameters() {
  for (const animation::Parameter& parameter : _animator->GetController()->parameters)
    Set(parameter.name, float(parameter.value));
  SetLeftHanded(_leftHandedSign < 0);
}

// --- The racket's strings

void CharacterGameplayVisual::ToggleStringTrail(bool trailEnabled) {
  if (auto* strings = _customization->CurrentRacketVfxCustomization.Get())
    strings->ToggleStringTrail(trailEnabled);
}

void CharacterGameplayVisual::RunGhostEffect(float timeToReachBall) {
  _customization->RunGhostEffect(timeToReachBall);
}

void CharacterGameplayVisual::RunSignatureMoveGhostEffect(float timeToReachBall) {
  _customization->RunSignatureMoveGhostEffect(timeToReachBall);
}

std::string CharacterGameplayVisual::GetStrongHitName(bool isLocalPlayer) const {
  const auto* strings = _customization->CurrentRacketVfxCustomization.Get();
  if (!strings) return {};
  return isLocalPlayer ? strings->PlayerStrongHitName : strings->OpponentStrongHitName;
}

StringSfxType CharacterGameplayVisual::GetStringSfxType() const {
  const auto* strings = _customization->CurrentRacketVfxCustomization.Get();
  return strings ? strings->StringSfx : StringSfxType::Common;
}

// --- Signature moves

void CharacterGameplayVisual::SetSignatureMoveParticles(render::ParticleSystem& wispParticle,
                                                        render::ParticleSystem& firstTriggerParticle,
                                                        render::ParticleSystem& triggerParticle,
                                                        core::SceneObject& trail,
                                                        render::ParticleSystem& enemyTriggerParticle,
                                                        core::SceneObject* indicatorParticle) {
  _signatureMoveWispParticle = &wispParticle;
  _signatureMoveWispBaseSize = {wispParticle.size.from, wispParticle.size.to};
  _signatureMoveFirstTriggerParticle = &firstTriggerParticle;
  _signatureMoveTriggerParticle = &triggerParticle;
  _signatureMoveEnemyTriggerParticle = &enemyTriggerParticle;
  _signatureMoveIndicatorParticle = indicatorParticle;
  for (size_t i = 0; i < _signatureMoveTrailHands.size(); ++i)
    _signatureMoveTrailHands[i] =
        trail.GetTransform().Children()[i].GetObject().Get<render::ParticleSystem>();
}

void CharacterGameplayVisual::SignatureMovePlayTrigger() {
  if (!std::exchange(_hasPlayedFirstTrigger, true)) return _signatureMoveFirstTriggerParticle->Play();
  _signatureMoveTriggerParticle->Stop();
  _signatureMoveTriggerParticle->Play();
}

void CharacterGameplayVisual::SignatureMovePlayEnemyTrigger() { _signatureMoveEnemyTriggerParticle->Play(); }

void CharacterGameplayVisual::SignatureMovePlayWisp() { _signatureMoveWispParticle->Play(); }

void CharacterGameplayVisual::SignatureMovePlayWisp(int maxStackAmount, int stackAmount) {
  const float stacks = float(stackAmount) / float(maxStackAmount);
  _signatureMoveWispParticle->rate = {3 * stacks + 1, 7 * stacks + 3};
  SignatureMovePlayWisp();
}

void CharacterGameplayVisual::SignatureMoveScaleWisp(int maxStackAmount, int stackAmount) {
  const float t = maxStackAmount > 1 ? core::Clamp01(float(stackAmount - 1) / float(maxStackAmount - 1)) : 1;
  const core::Vector2 size = _signatureMoveWispBaseSize * core::Lerp(0.35f, 1.25f, t);
  _signatureMoveWispParticle->size = {size.x, size.y};
}

void CharacterGameplayVisual::SignatureMoveDisableWisp() { _signatureMoveWispParticle->Stop(); }

void CharacterGameplayVisual::SignatureMovePlayTrail(int maxStackAmount, int stackAmount) {
  const float stacks = float(stackAmount) / float(maxStackAmount);
  const size_t playing = stacks >= 0.6f ? 3 : stacks >= 0.3f ? 2 : 1;
  for (size_t i = 0; i < _signatureMoveTrailHands.size(); ++i)
    i < playing ? _signatureMoveTrailHands[i]->Play() : _signatureMoveTrailHands[i]->Stop();
}

void CharacterGameplayVisual::SignatureMoveDisableTrail() {
  for (const Particles& trail : _signatureMoveTrailHands) {
    trail->Stop();
    trail->Clear();
  }
}

// Lights another part of the indicator with each fifth of the stacks.
void CharacterGameplayVisual::SignatureMovePlayIndicator(int maxStackAmount, int stackAmount) {
  if (!_signatureMoveIndicatorParticle) return;
  _signatureMoveIndicatorParticle->SetActive(true);
  int left = std::max(1, (stackAmount * 5 + maxStackAmount - 1) / maxStackAmount);  // fifths that have begun
  for (core::Transform& part : _signatureMoveIndicatorParticle->GetTransform().Children())
    part.GetObject().SetActive(left-- > 0);
}

void CharacterGameplayVisual::SignatureMoveDisableIndicator() {
  if (_signatureMoveIndicatorParticle) _signatureMoveIndicatorParticle->SetActive(false);
}

// --- Energy drinks

void CharacterGameplayVisual::SetEnergyDrinkParticles(render::ParticleSystem& activationParticle,
                                                      render::ParticleSystem& loopingParticle) {
  _energyDrinkActivationParticle = &activationParticle;
  _energyDrinkLoopingParticle = &loopingParticle;
}

void CharacterGameplayVisual::SetEnergyDrinkVisualStamina(float energyDrinkStamina,
                                                          int energyDrinkConsumedAmount) {
  const bool isNew =
      energyDrinkConsumedAmount > std::exchange(_energyDrinkConsumedAmount, energyDrinkConsumedAmount);
  auto *activation = _energyDrinkActivationParticle.Get(), *looping = _energyDrinkLoopingParticle.Get();
  if (!activation || !looping) return;  // a drink without effects
  if (isNew) {
    if (!activation->IsPlaying()) {
      activation->Play();
      _energyDrinkUsed = true;
      EnergyDrinkEvent(GetObject(), true);
    }
    looping->playbackSpeed = 1;
    looping->Play();
  } else if (energyDrinkStamina <= std::numeric_limits<float>::denorm_min() && _energyDrinkUsed) {
    looping->playbackSpeed = 3;
    looping->Stop();
    EndEnergyDrink();
  }
}

void CharacterGameplayVisual::EndEnergyDrink() {
  if (std::exchange(_energyDrinkUsed, false)) EnergyDrinkEvent(GetObject(), false);
}

void CharacterGameplayVisual::OnDestroy() { EndEnergyDrink(); }

// --- Overlays

void CharacterGameplayVisual::AddBodyMaterialOverlay(
    const std::function<std::shared_ptr<render::Material>(std::string_view mesh)>& materialForMesh) {
  if (!materialForMesh || !_overlayOriginalMaterials.empty()) return;
  for (auto* mesh : _customization->GetObject().GetAllInChildren<render::SkinnedMeshRenderer>()) {
    const auto overlay = materialForMesh(mesh->GetObject().name);
    if (!overlay) continue;
    auto materials = mesh->SharedMaterials();
    _overlayOriginalMaterials.emplace_back(mesh, materials);
    materials.push_back(overlay);
    mesh->SetSharedMaterials(std::move(materials));
  }
}

void CharacterGameplayVisual::RemoveBodyMaterialOverlay() {
  for (auto& [mesh, materials] : _overlayOriginalMaterials)
    if (mesh) mesh->SetSharedMaterials(std::move(materials));
  _overlayOriginalMaterials.clear();
}

}  // namespace presentation
