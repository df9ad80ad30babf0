#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace physics {
class SphereBody;
}

namespace presentation {

// The ball as a body that bounces off the arena, once its computed flight no longer matters.
class BallPhysics : public core::Behaviour {
 public:
  void EnablePhysics(core::Vector3 position, core::Vector3 velocity);
  void DisablePhysics();

  core::Vector3 RigidBodyPosition() const;
  core::Vector3 LastPosition() const { return _lastPosition; }  // one fixed step earlier
  float ColliderRadius() const;

 protected:
  void FixedUpdate() override;

 private:
  physics::SphereBody& Body() const;
  core::Vector3 _lastPosition;
};

}  // namespace presentation
