#pragma once

#include "engine/core/vector.h"

namespace core {

struct Ray {
  Vector3 origin, direction;  // the direction has length 1

  constexpr Vector3 At(float distance) const { return origin + direction * distance; }
};

struct Plane {
  Vector3 normal;      // length 1
  float distance = 0;  // from the plane to the origin, along the normal

  static constexpr Plane Through(Vector3 point, Vector3 normal) { return {normal, -Dot(normal, point)}; }

  constexpr float DistanceTo(Vector3 point) const { return Dot(normal, point) + distance; }
  // Returns the distance along the ray to the plane; nullopt if the ray points away or runs along the plane.
  std::optional<float> Raycast(const Ray& ray) const {
    const float approach = Dot(ray.direction, normal);
    if (Approximately(approach, 0)) return std::nullopt;
    const float way = -DistanceTo(ray.origin) / approach;
    return way > 0 ? std::optional(way) : std::nullopt;
  }
};

}  // namespace core
