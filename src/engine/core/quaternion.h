#pragma once

#include "engine/core/vector.h"

namespace core {

// A rotation. Angles are in degrees; positive turns are clockwise when looking along the axis.
struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  static const Quaternion Identity;

  static Quaternion AngleAxis(float angle, Vector3 axis);
  static Quaternion Euler(float x, float y, float z);  // about z first, then x, then y
  static Quaternion Euler(Vector3 angles) { return Euler(angles.x, angles.y, angles.z); }
  // Turns Forward along `forward`, with the head towards `up`. Identity when there is no direction.
  static Quaternion LookRotation(Vector3 forward, Vector3 up = Vector3::Up);
  static Quaternion FromTo(Vector3 from, Vector3 to);

  Vector3 EulerAngles() const;  // each in [0, 360)
  Quaternion Normalized() const;
};
inline constexpr Quaternion Quaternion::Identity{};

constexpr Quaternion operator*(Quaternion a, Quaternion b) {  // b first, then a
  return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
          a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}
constexpr Vector3 operator*(Quaternion q, Vector3 v) {
  const Vector3 axis{q.x, q.y, q.z};
  const Vector3 t = Cross(axis, v) * 2;
  return v + t * q.w + Cross(axis, t);
}
constexpr float Dot(Quaternion a, Quaternion b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
constexpr bool operator==(Quaternion a, Quaternion b) { return Dot(a, b) > 0.999999f; }  // ignores rounding
constexpr Quaternion Inverse(Quaternion q) { return {-q.x, -q.y, -q.z, q.w}; }  // of a unit quaternion

float Angle(Quaternion a, Quaternion b);
Quaternion Lerp(Quaternion from, Quaternion to, float t);
Quaternion Slerp(Quaternion from, Quaternion to, float t);
Quaternion RotateTowards(Quaternion from, Quaternion to, float maxDegrees);

}  // namespace core
