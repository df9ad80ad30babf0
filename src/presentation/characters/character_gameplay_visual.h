#pragma once

#include "engine/animation/animator.h"
#include "engine/core/vector.h"
#include "presentation/animation/animator_hash.h"
#include "presentation/characters/string_sfx_type.h"

namespace assets {
struct Look;
}
namespace match {
class AnimationMetadata;
}
namespace render {
class Material;
class ParticleSystem;
class Renderer;
}  // namespace render

namespace presentation {

class CharacterCustomization;
class EndMatchCharacterCamera;

// A character in a match: steers its animator, knows its joints, plays its effects. It decides nothing.
class CharacterGameplayVisual : public core::Behaviour {
 public:
  // Creates a character as matches show it, complete with racket and reaching arms, at its parent's place.
  // Matches move its object over the court.
  static CharacterGameplayVisual& Create(const assets::Look& look, int playerId,
                                         std::shared_ptr<const match::AnimationMetadata> metadata,
                                         core::Transform* parent = nullptr);

  void Setup(CharacterCustomization& custom, std::shared_ptr<const match::AnimationMetadata> metadata);
  void SetPlayerId(int playerId) { _playerId = playerId; }
  void SetVictoryCamera(core::Ref<EndMatchCharacterCamera> camera) { _victoryCamera = camera; }

  // Raised when a foot meets the ground, with the character's object and the player's id.
  core::Event<core::SceneObject&, int> StepEvent;
  core::Event<core::SceneObject&, bool> EnergyDrinkEvent;  // the drink begins to work (true) or ends

  animation::Animator& Animator() const { return *_animator; }
  CharacterCustomization& Customization() const { return *_customization; }
  const match::AnimationMetadata& AnimationMetadata() const { return *_animationMetadata; }
  const core::Ref<EndMatchCharacterCamera>& CharacterVictoryCamera() const { return _victoryCamera; }

  // Joints
  core::Transform& HeadSpine() const { return *_headSpine; }
  core::Transform& HeadJoint() const { return *_headJoint; }
  core::Transform& RootJoint() const { return *_rootJoint; }
  core::Transform& RightHandJoint() const { return *_rightHandJoint; }
  core::Transform& LeftHandJoint() const { return *_leftHandJoint; }
  core::Transform& HipJoint() const { return *_hipJoint; }
  const std::array<core::Ref<core::Transform>, 2>& Toes() const { return _toes; }  // right, left
  core::Vector3 GetBallSlotOnHand() const;      // the middle of a ball in the hand
  core::Vector3 GetBounceLeaveContact() const;  // where a ball leaves the hand to bounce before a serve

  // The character's real movement over the last frames
  float LastFramePositionDelta() const { return _lastFramePositionDelta; }
  float MovementSpeed() const;
  void SetRunSpeed(float maxCurrentMovementSpeed, bool isRunningBackwards);
  void SetSideWalkSpeed(float maxCurrentMovementSpeed, core::Vector3 right);

  // Legs and posture
  void SetMoving(bool value) { Set(Player::Moving, value); }
  void SetRunning(bool value) { Set(Player::Running, value); }
  void SetSideStepping(bool value) { Set(Player::SideStepping, value); }
  void SetRunDistance(float value) { Set(Player::RunDistance, value); }
  void SetLookDirection(float value) { Set(Player::LookDirection, value * _leftHandedSign); }
  void SetStamina(float stamina);  // a tired character stoops
  void SetInGame(bool isOutOfGame) { Set(Player::InGame, !isOutOfGame); }
  void SetServerWalk(bool value) { Set(Player::ServerWalk, value); }
  void SetReceiverWalk(bool value) { Set(Player::ReceiverWalk, value); }
  void SetIdleIndex(bool closeToNet, bool isServiceReceiver, bool isService);
  void SetLeftHanded(bool value);
  bool GetLeftHanded() const { return Get(Player::LeftHanded); }

  // Strokes
  void SetPrepare(bool value) { Set(Player::Prepare, value); }
  bool GetPrepare() const { return Get(Player::Prepare); }
  void SetSwing(bool value) { Set(Player::Swing, value); }
  bool GetSwing() const { return Get(Player::Swing); }
  void SetTime(float value) { Set(Player::Time, value); }
  void SetAnimationSpeedMultiplier(float value) { Set(Player::SpeedDump, value); }
  void SetRandomSeed(int value);  // chooses among variants, the same one for the same value
  void SetClose(bool value) { Set(Player::Close, value); }
  void SetOptimal(bool value) { Set(Player::Optimal, value); }
  void SetFar(bool value) { Set(Player::Far, value); }
  void SetSuperFar(bool value) { Set(Player::SuperFar, value); }
  void SetWeak(bool value) { Set(Player::Weak, value); }
  void SetMedium(bool value) { Set(Player::Medium, value); }
  void SetStrong(bool value) { Set(Player::Strong, value); }
  void SetSuperStrong(bool value) { Set(Player::SuperStrong, value); }
  void SetBody(bool value) { Set(Player::Body, value); }
  void SetLow(bool value) { Set(Player::LowBall, value); }
  void SetForward(bool value) { Set(Player::Forward, value); }
  void SetServe(bool value) { Set(Player::Serve, value); }
  void SetUnderarmServe(bool value) { Set(Player::UnderarmServe, value); }
  void SetStartServe(bool value) { Set(Player::StartServe, value); }
  void SetServeBounce(bool value) { Set(Player::ServeBounce, value); }
  void SetForehandGroundStroke(bool value) { Set(Player::ForehandGroundStroke, value); }
  void SetBackhandGroundStroke(bool value) { Set(Player::BackhandGroundStroke, value); }
  void SetForehandVolley(bool value) { Set(Player::ForehandVolley, value); }
  void SetBackhandVolley(bool value) { Set(Player::BackhandVolley, value); }
  void SetSmashForehand(bool value) { Set(Player::SmashForehand, value); }
  void SetSmashBackhand(bool value) { Set(Player::SmashBackhand, value); }
  void SetSmashStepBack(bool value) { Set(Player::SmashStepBack, value); }
  void SetSmash360(bool value) { Set(Player::Smash360, value); }

  // Reactions
  void TriggerPointCelebration() { Set(Player::PointCelebration, true); }
  void ResetCelebrationTriggers() { Set(Player::PointCelebration, false); }
  bool GetCelebration() const { return Get(Player::PointCelebration); }
  void SetCelebrationFinal(bool value) { Set(Player::CelebrationFinal, value); }
  void SetProud(bool value) { Set(Player::IsProud, value); }  // celebrates without a leap
  void SetBummer(bool value) { Set(Player::Bummer, value); }
  bool GetBummer() const { return Get(Player::Bummer); }
  void SetGaveUp(bool value) { Set(Player::GaveUp, value); }
  bool GetGaveUp() const { return Get(Player::GaveUp); }
  void SetReachesOut(bool value) { Set(Player::ReachesOut, value); }
  void SetGaveUpStart(float value) { Set(Player::GiveUpStart, value); }
  void SetGiveUpTime(float value) { Set(Player::GiveUpTime, value); }
  void SetForehand(bool value) { Set(Player::Forehand, value); }
  void SetBackhand(bool value) { Set(Player::Backhand, value); }
  void SetFlyBy(bool value) { Set(Player::FlyBy, value); }
  bool GetFlyBy() const { return Get(Player::FlyBy); }
  void TriggerReset() { _animator->SetTrigger(Player::Reset); }

  void ResetStrokeParameters();
  void ResetStrokeTypeTriggers();
  void ResetAnimatorParameters();  // all but handedness

  // How far each arm follows its target, as the clips say
  float GetDominantHandIKWeight() const { return _animator->GetFloat(Player::DominantHandIK); }
  float GetNonDominantHandIKWeight() const { return _animator->GetFloat(Player::NonDominantHandIK); }

  // The racket's strings
  void ToggleStringTrail(bool trailEnabled);
  void RunGhostEffect(float timeToReachBall);
  std::string GetStrongHitName(bool isLocalPlayer) const;  // of a hit effect; empty: the usual one
  StringSfxType GetStringSfxType() const;

  // Signature moves
  void SetSignatureMoveParticles(render::ParticleSystem& wispParticle,
                                 render::ParticleSystem& firstTriggerParticle,
                                 render::ParticleSystem& triggerParticle, core::SceneObject& trail,
                                 render::ParticleSystem& enemyTriggerParticle,
                                 core::SceneObject* indicatorParticle);
  bool HasSignatureMoveParticles() const { return bool(_signatureMoveWispParticle); }
  void RunSignatureMoveGhostEffect(float timeToReachBall);
  void SignatureMovePlayTrigger();
  void SignatureMovePlayEnemyTrigger();
  void SignatureMovePlayWisp();
  void SignatureMovePlayWisp(int maxStackAmount, int stackAmount);
  void SignatureMoveScaleWisp(int maxStackAmount, int stackAmount);
  void SignatureMoveDisableWisp();
  void SignatureMovePlayTrail(int maxStackAmount = 1, int stackAmount = 1);
  void SignatureMoveDisableTrail();
  void SignatureMovePlayIndicator(int maxStackAmount, int stackAmount);
  void SignatureMoveDisableIndicator();

  // Energy drinks
  void SetEnergyDrinkParticles(render::ParticleSystem& activationParticle,
                               render::ParticleSystem& loopingParticle);
  void SetEnergyDrinkVisualStamina(float energyDrinkStamina, int energyDrinkConsumedAmount);

  // Covers the whole body with something, such as ice or gold. `materialForMesh` gets the name of each mesh,
  // and returns null for those that stay as they are.
  void AddBodyMaterialOverlay(
      const std::function<std::shared_ptr<render::Material>(std::string_view mesh)>& materialForMesh);
  void RemoveBodyMaterialOverlay();

 protected:
  void Awake() override;
  void LateUpdate() override;
  void OnDestroy() override;

 private:
  void OnAnimation(const animation::ClipEvent& event);
  void EndEnergyDrink();
  core::Vector3 MeanVelocity() const;

  using Player = AnimatorHash::Player;
  template <class T>
  using Ref = core::Ref<T>;
  using Particles = Ref<render::ParticleSystem>;

  void Set(core::NameId name, bool value) { _animator->SetBool(name, value); }
  void Set(core::NameId name, float value) { _animator->SetFloat(name, value); }
  bool Get(core::NameId name) const { return _animator->GetBool(name); }

  Ref<animation::Animator> _animator;
  Ref<CharacterCustomization> _customization;
  std::shared_ptr<const match::AnimationMetadata> _animationMetadata;
  Ref<EndMatchCharacterCamera> _victoryCamera;
  Ref<core::Transform> _ballSlotOnHand, _bounceLeaveContact;
  Ref<core::Transform> _headSpine, _headJoint, _rootJoint, _rightHandJoint, _leftHandJoint, _hipJoint;
  std::array<Ref<core::Transform>, 2> _toes;
  float _ballSlotOffset = 0.07f;
  float _leftHandedSign = 1;
  int _playerId = 0;

  static constexpr size_t Samples = 5;  // one for each 60th of a second
  core::Vector3 _lastPosition;
  float _lastFramePositionDelta = 0;
  std::array<core::Vector3, Samples> _velocities{};
  size_t _nextVelocity = 0;  // index of the oldest one, which is replaced next

  Particles _signatureMoveWispParticle, _signatureMoveTriggerParticle, _signatureMoveFirstTriggerParticle,
      _signatureMoveEnemyTriggerParticle;
  std::array<Particles, 3> _signatureMoveTrailHands;
  Ref<core::SceneObject> _signatureMoveIndicatorParticle;
  core::Vector2 _signatureMoveWispBaseSize{1, 1};  // the smallest and the largest
  bool _hasPlayedFirstTrigger = false;

  Particles _energyDrinkActivationParticle, _energyDrinkLoopingParticle;
  int _energyDrinkConsumedAmount = 0;
  bool _energyDrinkUsed = false;

  std::vector<std::pair<Ref<render::Renderer>, std::vector<std::shared_ptr<render::Material>>>>
      _overlayOriginalMaterials;
};

}  // namespace presentation
