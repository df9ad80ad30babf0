#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace physics {

// A solid, convex shape in the world. Its object's tag and layer say what it is.
class Collider : public core::Behaviour {
 public:
  bool isTrigger = false;  // only notices others: bodies pass through it, and so do casts by default
  float bounciness = 0.5f, friction = 0.2f;

  // Raised after fixed steps, on both colliders, when a trigger and another collider begin or cease to touch.
  core::Event<Collider&> Entered, Left;

  // Returns the shape's nearest point to a point in the world: that point itself if it lies inside.
  virtual core::Vector3 Nearest(core::Vector3 point) const = 0;
  bool Touches(const Collider& other) const;

  static std::span<Collider* const> All();

 protected:
  void OnEnable() override;
  void OnDisable() override;
};

class SphereCollider : public Collider {
 public:
  CLONEABLE(SphereCollider)
  core::Vector3 center;
  float radius = 0.5f;
  core::Vector3 Nearest(core::Vector3 point) const override;
};

class BoxCollider : public Collider {
 public:
  CLONEABLE(BoxCollider)
  core::Vector3 center, size = core::Vector3::One;
  core::Vector3 Nearest(core::Vector3 point) const override;
};

class CapsuleCollider : public Collider {
 public:
  CLONEABLE(CapsuleCollider)
  core::Vector3 center, axis = core::Vector3::Up;
  float radius = 0.5f, height = 2;  // the height is measured along the axis and includes the round ends
  core::Vector3 Nearest(core::Vector3 point) const override;
};

}  // namespace physics
