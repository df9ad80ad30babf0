#pragma once

#include "engine/core/quaternion.h"
#include "engine/core/ray.h"
#include "engine/core/ref.h"

namespace core {
class Transform;
}

namespace physics {

class Collider;

struct Hit {
  core::Ref<Collider> collider;
  float distance = 0;
  core::Vector3 point, normal;  // the point of contact, and the surface's outward normal there
};

struct Filter {
  uint32_t layers = ~0u;  // bits
  bool triggers = false;  // whether casts and overlaps find them
  // What a cast does with colliders that it touches at its start: ignore them, or hit them at distance 0.
  enum class AtStart : uint8_t { Ignore, Hit } atStart = AtStart::Ignore;
  const Collider* without = nullptr;
};

// Queries about all enabled colliders.
class World {
 public:
  static constexpr core::Vector3 Gravity{0, -9.81f, 0};

  // The nearest hit. The direction needs no unit length.
  static std::optional<Hit> Raycast(const core::Ray& ray, float distance = 1000, const Filter& filter = {});
  static std::optional<Hit> SphereCast(core::Vector3 center, float radius, core::Vector3 direction,
                                       float distance, const Filter& filter = {});
  static std::vector<Hit> SphereCastAll(core::Vector3 center, float radius, core::Vector3 direction,
                                        float distance, const Filter& filter = {});  // nearest first

  static std::vector<Collider*> OverlapSphere(core::Vector3 center, float radius, const Filter& filter = {});
  static std::vector<Collider*> OverlapCapsule(core::Vector3 from, core::Vector3 to, float radius,
                                               const Filter& filter = {});
  static std::vector<Collider*> OverlapBox(core::Vector3 center, core::Vector3 halfSize,
                                           core::Quaternion rotation, const Filter& filter = {});

 private:
  friend class Collider;
  using Shape = std::function<core::Vector3(core::Vector3)>;  // returns the shape's nearest point to another
  static bool Touch(const Shape& a, const Shape& b, core::Vector3 start);
  static std::vector<Collider*> Overlap(const Shape& shape, core::Vector3 start, const Filter& filter);
  static void Start();  // checks the triggers in each fixed step
  static void Forget(Collider& collider);
  static void DispatchTriggerEvents();
};

}  // namespace physics
