#pragma once

#include "engine/core/vector.h"

namespace match {

struct NetHit {
  core::Vector3 point, normal;  // on the net, out of it; a zero normal: no contact
  float distance = 0;           // the ball's way to the contact
};

// The net as a ball meets it.
class INetCollider {
 public:
  virtual ~INetCollider() = default;

  // The first contact of a sphere that moves along a direction. A net that it overlaps at its start is
  // ignored.
  virtual std::optional<NetHit> SphereCast(core::Vector3 origin, float radius, core::Vector3 direction,
                                           float maxDistance) const = 0;
};

}  // namespace match
