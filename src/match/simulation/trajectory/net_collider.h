#pragma once

#include "engine/core/vector.h"

namespace match {

struct NetHit {
  core::Vector3 point, normal;  // on the net; the normal points out of it, and is zero without a contact
  float distance = 0;           // how far the ball moves until the contact
};

// The net's shape, for collisions with balls.
class INetCollider {
 public:
  virtual ~INetCollider() = default;

  // Returns the first contact of a sphere that moves along a direction. Returns nullopt if there is none, or
  // if the sphere overlaps the net at its start.
  virtual std::optional<NetHit> SphereCast(core::Vector3 origin, float radius, core::Vector3 direction,
                                           float maxDistance) const = 0;
};

}  // namespace match
