#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace physics {

class Collider;

struct Collision {
  Collider& other;
  core::Vector3 relativeVelocity;  // of the body, before it bounced
  core::Vector3 point, normal;     // the normal points out of the other collider
};

// A ball that flies, bounces and rolls. It needs a SphereCollider beside it, and moves with every fixed step.
class SphereBody : public core::Behaviour {
 public:
  CLONEABLE(SphereBody)

  core::Vector3 velocity;
  float mass = 0.058f;
  float drag = 0.1f;  // share of its speed that it loses in a second
  bool usesGravity = true;
  uint32_t layers = ~0u;  // bits of the layers that it bounces off

  core::Event<const Collision&> Collided;

  core::Vector3 Position() const;
  void SetPosition(core::Vector3 position);
  void AddForce(core::Vector3 force) { _force += force; }  // until the next fixed step
  void Step();                                             // called in each fixed step

 protected:
  void FixedUpdate() override { Step(); }

 private:
  core::Vector3 _force;
};

}  // namespace physics
