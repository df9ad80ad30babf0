#pragma once

#include "engine/physics/sphere_body.h"

namespace physics {

// Pushes a body with a constant force, such as upwards for one that floats like a balloon.
class BallonGravity : public core::Behaviour {
 public:
  CLONEABLE(BallonGravity)

  core::Ref<SphereBody> rigidBody;
  core::Vector3 force;  // newtons

 protected:
  void FixedUpdate() override {
    if (rigidBody) rigidBody->AddForce(force);
  }
};

}  // namespace physics
