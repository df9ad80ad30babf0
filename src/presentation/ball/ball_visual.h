#pragma once

#include "engine/core/event.h"
#include "presentation/ball/trail_group.h"

namespace physics {
class CapsuleCollider;
struct Collision;
}  // namespace physics

namespace presentation {

class GhostEffectVisual;

// The ball that the player sees.
class BallVisual : public core::Behaviour {
 public:
  // Raised on bounces and collisions: the ball, how hard the hit was from 0 to 1, and the tag of what was
  // hit.
  core::Event<core::SceneObject&, float, std::string_view> BallHitEvent;

  static BallTrailForce MapTrailForce(core::Vector3 initialVelocity, float maxShotSpeed, float powerBall);
  void SetTrailForce(BallTrailForce force);
  void ClearTrails();

  // `active` shows the flat shadow of a ball in flight, otherwise the sun casts one, as for a ball in the
  // hand.
  void ToggleBlobShadow(bool active);
  void TriggerBounceSound(float verticalSpeed);
  void OnCollision(const physics::Collision& collision);  // called for the ball's physical body
  void RunGhostEffect(float seconds);
  physics::CapsuleCollider& GetClothTriggerCollider() const { return *_clothTrigger; }

  void SignatureMoveDisableTrails();
  void SetSignatureMovePowerTrail(bool active);
  void SetSignatureMovePrecisionTrail(bool active);

  void SetBombInstance(core::SceneObject* bomb);
  void SetBombActive(bool active);

 protected:
  void LateUpdate() override;

 private:
  friend class GameplayAssetsFactory;
  core::Ref<core::SceneObject> _blobShadow, _bombInstance, _signatureMovePowerTrail,
      _signatureMovePrecisionTrail;
  core::Ref<physics::CapsuleCollider> _clothTrigger;
  core::Ref<GhostEffectVisual> _ghostEffectVisual;
  std::vector<core::Ref<TrailGroup>> _trailPool;
};

}  // namespace presentation
