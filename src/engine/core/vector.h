/*
 * Plain value types of two, three and four floats, with their arithmetic and geometry. The basic
 * operators are written out per type, and the templates for AnyVector build on them, so that
 * functions such as Lerp exist once for all sizes. Where a second parameter is a
 * std::type_identity_t, the first alone decides the type, and the second may be a braced list. The
 * functions that divide by a length handle zero length themselves, whereas operator/ leaves its
 * divisor to the caller.
 */
#pragma once

#include "engine/core/numbers.h"

// Vectors of a left-handed world, y up, metres. Comparing with == allows for rounding: the squared distance
// must stay below 1e-10.

namespace core {

inline constexpr float kShortestDirection = 0.00001f;  // anything shorter has no direction

struct Vector2 {
  float x = 0, y = 0;

  static const Vector2 Zero, One, Up, Right;

  constexpr float SqrMagnitude() const { return x * x + y * y; }
  float Magnitude() const { return std::sqrt(SqrMagnitude()); }
  Vector2 Normalized() const;
};

struct Vector3 {
  float x = 0, y = 0, z = 0;

  static const Vector3 Zero, One, Up, Down, Left, Right, Forward, Back;

  constexpr float SqrMagnitude() const { return x * x + y * y + z * z; }
  float Magnitude() const { return std::sqrt(SqrMagnitude()); }
  Vector3 Normalized() const;
};

struct Vector4 {
  float x = 0, y = 0, z = 0, w = 0;

  static const Vector4 Zero, One;

  constexpr float SqrMagnitude() const { return x * x + y * y + z * z + w * w; }
  float Magnitude() const { return std::sqrt(SqrMagnitude()); }
  Vector4 Normalized() const;
};

// Defined out here because a struct is incomplete inside its own body and can't have constexpr
// members of its own type there.
inline constexpr Vector2 Vector2::Zero{}, Vector2::One{1, 1}, Vector2::Up{0, 1}, Vector2::Right{1, 0};
inline constexpr Vector3 Vector3::Zero{}, Vector3::One{1, 1, 1}, Vector3::Up{0, 1, 0},
    Vector3::Down{0, -1, 0}, Vector3::Left{-1, 0, 0}, Vector3::Right{1, 0, 0}, Vector3::Forward{0, 0, 1},
    Vector3::Back{0, 0, -1};
inline constexpr Vector4 Vector4::Zero{}, Vector4::One{1, 1, 1, 1};

template <class V>
concept AnyVector = std::same_as<V, Vector2> || std::same_as<V, Vector3> || std::same_as<V, Vector4>;

constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
constexpr Vector2 operator-(Vector2 v) { return {-v.x, -v.y}; }
constexpr Vector2 operator*(Vector2 v, float k) { return {v.x * k, v.y * k}; }
constexpr Vector2 operator/(Vector2 v, float k) { return {v.x / k, v.y / k}; }
constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
constexpr Vector2 Scale(Vector2 a, Vector2 b) { return {a.x * b.x, a.y * b.y}; }

constexpr Vector3 operator+(Vector3 a, Vector3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
constexpr Vector3 operator-(Vector3 a, Vector3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
constexpr Vector3 operator-(Vector3 v) { return {-v.x, -v.y, -v.z}; }
constexpr Vector3 operator*(Vector3 v, float k) { return {v.x * k, v.y * k, v.z * k}; }
constexpr Vector3 operator/(Vector3 v, float k) { return {v.x / k, v.y / k, v.z / k}; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Scale(Vector3 a, Vector3 b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
// Perpendicular to both vectors. The order matters: Cross(Right, Up) is Forward, and Cross(Up,
// Right) is Back.
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}

constexpr Vector4 operator+(Vector4 a, Vector4 b) { return {a.x + b.x, a.y + b.y, a.z + b.z, a.w + b.w}; }
constexpr Vector4 operator-(Vector4 a, Vector4 b) { return {a.x - b.x, a.y - b.y, a.z - b.z, a.w - b.w}; }
constexpr Vector4 operator-(Vector4 v) { return {-v.x, -v.y, -v.z, -v.w}; }
constexpr Vector4 operator*(Vector4 v, float k) { return {v.x * k, v.y * k, v.z * k, v.w * k}; }
constexpr Vector4 operator/(Vector4 v, float k) { return {v.x / k, v.y / k, v.z / k, v.w / k}; }
constexpr float Dot(Vector4 a, Vector4 b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

template <AnyVector V>
constexpr V operator*(float k, V v) {
  return v * k;
}
template <AnyVector V>
constexpr V& operator+=(V& a, std::type_identity_t<V> b) {
  return a = a + b;
}
template <AnyVector V>
constexpr V& operator-=(V& a, std::type_identity_t<V> b) {
  return a = a - b;
}
template <AnyVector V>
constexpr V& operator*=(V& v, float k) {
  return v = v * k;
}
template <AnyVector V>
constexpr V& operator/=(V& v, float k) {
  return v = v / k;
}

// Vectors less than about 0.00001 apart are equal. Such equality isn't transitive, since many
// small steps add up, so it doesn't suit hashing or grouping. A vector with a NaN equals nothing,
// not even itself.
template <AnyVector V>
constexpr bool operator==(V a, V b) {
  return (a - b).SqrMagnitude() < 9.9999994e-11f;
}

template <AnyVector V>
float Distance(V a, std::type_identity_t<V> b) {
  return (a - b).Magnitude();
}

// Beyond 0 to 1 this extrapolates: from 0 to 10, a `t` of 1.5 gives 15, where Lerp stops at 10.
template <AnyVector V>
constexpr V LerpUnclamped(V from, std::type_identity_t<V> to, float t) {
  return from + (to - from) * t;
}
template <AnyVector V>
constexpr V Lerp(V from, std::type_identity_t<V> to, float t) {
  return LerpUnclamped(from, to, Clamp01(t));
}

template <AnyVector V>
V MoveTowards(V current, std::type_identity_t<V> target, float maxDelta) {
  const V way = target - current;
  const float square = way.SqrMagnitude();
  // The test for zero prevents a division by zero below. A negative maxDelta moves away from the
  // target, so its square must not count as reach: from 0 towards 10, 3 leads to 3 and -3 to -3,
  // while 12 stops at 10.
  if (square == 0 || (maxDelta >= 0 && square <= maxDelta * maxDelta)) return target;
  return current + way / std::sqrt(square) * maxDelta;
}

template <AnyVector V>
V ClampMagnitude(V v, float maxLength) {
  const float square = v.SqrMagnitude();
  // Comparing squares saves the root for vectors that are short enough. (3, 4) with a limit of 2
  // has 25 > 4 and becomes (1.2, 1.6). The limit must not be negative, as squaring loses its sign.
  return square > maxLength * maxLength ? v / std::sqrt(square) * maxLength : v;
}

namespace detail {
template <AnyVector V>
V Normalized(V v) {
  const float length = v.Magnitude();
  // The result is thus either of length one or exactly zero, and callers that need a direction
  // have to allow for zero.
  return length > kShortestDirection ? v / length : V{};
}
}  // namespace detail

inline Vector2 Vector2::Normalized() const { return detail::Normalized(*this); }
inline Vector3 Vector3::Normalized() const { return detail::Normalized(*this); }
inline Vector4 Vector4::Normalized() const { return detail::Normalized(*this); }

// Degrees in [0, 180].
template <AnyVector V>
float Angle(V from, std::type_identity_t<V> to) {
  // One root of the product replaces two. For (1, 0) and (0, 2) it is 2, the dot product is 0, and
  // the angle is 90. If either vector is zero, the angle is 0.
  const float lengths = std::sqrt(from.SqrMagnitude() * to.SqrMagnitude());
  // Rounding can push the quotient slightly past 1 or -1, where the arc cosine is undefined, hence
  // the clamp.
  return lengths < 1e-15f ? 0 : Acos(Clamp(Dot(from, to) / lengths, -1, 1)) * kRadiansToDegrees;
}

// Degrees in [−180, 180], positive counterclockwise.
inline float SignedAngle(Vector2 from, Vector2 to) {
  // The sign comes from the z of the cross product: from (1, 0) to (0, 1) it is 1, which makes 90
  // degrees.
  return Angle(from, to) * Sign(from.x * to.y - from.y * to.x);
}
// Degrees in [−180, 180], positive clockwise when looking along the axis.
inline float SignedAngle(Vector3 from, Vector3 to, Vector3 axis) {
  // From Forward to Right, the cross product is Up, so the angle about Up is 90 and about Down
  // -90.
  return Angle(from, to) * Sign(Dot(axis, Cross(from, to)));
}

// The part of v along another vector, and the part along a plane.
constexpr Vector3 Project(Vector3 v, Vector3 onto) {
  // Dividing by the squared length means `onto` needn't be normalized: (2, 3, 0) onto (4, 0, 0) is
  // 8 / 16 of it, so (2, 0, 0).
  const float square = Dot(onto, onto);
  return square < kSmallestFloat ? Vector3{} : onto * (Dot(v, onto) / square);
}
constexpr Vector3 ProjectOnPlane(Vector3 v, Vector3 normal) { return v - Project(v, normal); }
// The normal must have length one, as nothing here divides by it. (1, -1, 0) reflected at Up gives
// (1, 1, 0).
constexpr Vector3 Reflect(Vector3 direction, Vector3 normal) {
  return direction - normal * (2 * Dot(normal, direction));
}

// Min and Max work per component, so the result may be neither argument: Min of (1, 5) and (3, 2)
// is (1, 2).
constexpr Vector2 Min(Vector2 a, Vector2 b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }
constexpr Vector2 Max(Vector2 a, Vector2 b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }
constexpr Vector3 Min(Vector3 a, Vector3 b) {
  return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
}
constexpr Vector3 Max(Vector3 a, Vector3 b) {
  return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
}

std::string ToString(Vector2 v);  // "(1.00, 2.00)"
std::string ToString(Vector3 v);

inline bool IsFinite(Vector2 v) { return std::isfinite(v.x) && std::isfinite(v.y); }
inline bool IsFinite(Vector3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

}  // namespace core
