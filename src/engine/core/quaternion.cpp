/*
 * Builds rotations from angles, axes and directions, reads them back as angles, and blends between
 * them. Measuring and blending expect unit quaternions. A quaternion and its negative stand for
 * the same rotation, so these functions look at the sign of the dot product, or drop it, to go the
 * shorter way round.
 */
#include "engine/core/quaternion.h"

namespace core {
namespace {

// Returns the rotation whose matrix has these columns: where right, up and forward end up.
Quaternion FromAxes(Vector3 right, Vector3 up, Vector3 forward) {
  // The trace equals 4w² - 1, so s is 4w in the first case. Otherwise w may be near zero, and the
  // cases below divide by four times the largest of x, y and z instead. Half a turn about y has
  // the diagonal -1, 1, -1: s is 4 and the result (0, 1, 0, 0).
  const float trace = right.x + up.y + forward.z;
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    return {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
  }
  if (right.x >= up.y && right.x >= forward.z) {
    const float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
    return {s / 4, (up.x + right.y) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
  }
  if (up.y >= forward.z) {
    const float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
    return {(up.x + right.y) / s, s / 4, (forward.y + up.z) / s, (forward.x - right.z) / s};
  }
  const float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
  return {(forward.x + right.z) / s, (forward.y + up.z) / s, s / 4, (right.y - up.x) / s};
}

float ToPositiveDegrees(float radians) { return Repeat(radians * kRadiansToDegrees, 360); }

Quaternion Mix(Quaternion a, float weightA, Quaternion b, float weightB) {
  return {a.x * weightA + b.x * weightB, a.y * weightA + b.y * weightB, a.z * weightA + b.z * weightB,
          a.w * weightA + b.w * weightB};
}

}  // namespace

Quaternion Quaternion::AngleAxis(float angle, Vector3 axis) {
  const Vector3 unit = axis.Normalized();
  if (unit.SqrMagnitude() == 0) return Identity;
  const float half = angle * kDegreesToRadians / 2;
  const Vector3 v = unit * Sin(half);
  return {v.x, v.y, v.z, Cos(half)};
}

Quaternion Quaternion::Euler(float x, float y, float z) {
  return AngleAxis(y, Vector3::Up) * AngleAxis(x, Vector3::Right) * AngleAxis(z, Vector3::Forward);
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up) {
  forward = forward.Normalized();
  if (forward.SqrMagnitude() == 0) return Identity;
  const Vector3 right = Cross(up, forward).Normalized();
  // Here `up` runs along `forward` and can't tell where the head goes, so the shortest turn
  // decides.
  if (right.SqrMagnitude() == 0) return FromTo(Vector3::Forward, forward);
  return FromAxes(right, Cross(forward, right), forward);
}

Quaternion Quaternion::FromTo(Vector3 from, Vector3 to) {
  from = from.Normalized();
  to = to.Normalized();
  const float cosine = Dot(from, to);
  if (cosine < -0.999999f) {  // half a turn, about any perpendicular axis
    const Vector3 across = Cross(std::abs(from.x) < 0.9f ? Vector3::Right : Vector3::Up, from);
    return AngleAxis(180, across);
  }
  // With h as half the angle, the cross product has length 2·sin(h)·cos(h) and 1 + cosine is
  // 2·cos²(h), so normalizing leaves the sine and cosine of h. Both shrink to nothing towards half
  // a turn, hence the branch above.
  const Vector3 axis = Cross(from, to);
  return Quaternion{axis.x, axis.y, axis.z, 1 + cosine}.Normalized();
}

Vector3 Quaternion::EulerAngles() const {
  const Vector3 forward = *this * Vector3::Forward;
  const Vector3 up = *this * Vector3::Up, right = *this * Vector3::Right;
  // Both up.y and right.y approach zero here, so the formula for z below would only see rounding
  // errors.
  if (std::abs(forward.y) > 0.99999f) {  // looking straight up or down: all of the turn counts as y
    return {forward.y > 0 ? 270.f : 90.f, ToPositiveDegrees(Atan2(-right.z, right.x)), 0};
  }
  return {ToPositiveDegrees(Asin(-forward.y)), ToPositiveDegrees(Atan2(forward.x, forward.z)),
          ToPositiveDegrees(Atan2(right.y, up.y))};
}

Quaternion Quaternion::Normalized() const {
  const float length = std::sqrt(Dot(*this, *this));
  return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Identity;
}

float Angle(Quaternion a, Quaternion b) {
  // Rounding can push the dot product past 1, where Acos has no result. Angles below about 0.16
  // degrees come out as 0.
  const float cosine = std::min(std::abs(Dot(a, b)), 1.f);
  return cosine > 0.999999f ? 0 : Acos(cosine) * 2 * kRadiansToDegrees;
}

Quaternion Lerp(Quaternion from, Quaternion to, float t) {
  t = Clamp01(t);
  return Mix(from, 1 - t, to, Dot(from, to) < 0 ? -t : t).Normalized();
}

Quaternion Slerp(Quaternion from, Quaternion to, float t) {
  t = Clamp01(t);
  const float cosine = Dot(from, to), direction = cosine < 0 ? -1.f : 1.f;
  // The sine nears zero for rotations less than about 3.6 degrees apart, so these are mixed
  // linearly.
  if (std::abs(cosine) > 0.9995f) return Lerp(from, to, t);
  const float angle = Acos(std::abs(cosine)), sine = Sin(angle);
  return Mix(from, Sin((1 - t) * angle) / sine, to, direction * Sin(t * angle) / sine);
}

Quaternion RotateTowards(Quaternion from, Quaternion to, float maxDegrees) {
  const float angle = Angle(from, to);
  // Slerp clamps the fraction, so a step never overshoots: 30 of 90 degrees gives 1/3, 120 of 90
  // ends at `to`.
  return angle == 0 ? to : Slerp(from, to, maxDegrees / angle);
}

}  // namespace core
