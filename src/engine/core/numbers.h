#pragma once

#include "engine/core/functions.h"

// Scalar helpers for game code. Angles here are in degrees.

namespace core {

inline constexpr float kPi = std::numbers::pi_v<float>;
inline constexpr float kDegreesToRadians = kPi / 180;
inline constexpr float kRadiansToDegrees = 57.29578f;
inline constexpr float kSmallestFloat = std::numeric_limits<float>::denorm_min();

// The whole part. NaN, infinities and values out of range give INT32_MIN; a bare cast of them is undefined.
constexpr int32_t TruncToInt32(double value) {
  return value > -2147483649.0 && value < 2147483648.0 ? static_cast<int32_t>(value) : INT32_MIN;
}

inline int32_t RoundToInt32(double value) { return TruncToInt32(std::nearbyint(value)); }  // halves to even
inline int32_t FloorToInt32(double value) { return TruncToInt32(std::floor(value)); }
inline int32_t CeilToInt32(double value) { return TruncToInt32(std::ceil(value)); }

// Returns how many fixed steps a duration takes: the single-precision quotient, rounded to the nearest
// integer, halves to even.
inline int32_t SecondsToTicks(float seconds, float fixedStep) { return RoundToInt32(seconds / fixedStep); }

// Unlike std::clamp, allows low > high (then low wins) and passes NaN on.
template <class T>
constexpr T Clamp(T value, std::type_identity_t<T> low, std::type_identity_t<T> high) {
  return value < low ? low : value > high ? (high < low ? low : high) : value;
}
constexpr float Clamp01(float value) { return Clamp(value, 0, 1); }

constexpr float Sign(float value) { return value >= 0 ? 1.f : -1.f; }  // 1 for zero

constexpr float LerpUnclamped(float from, float to, float t) { return from + (to - from) * t; }
constexpr float Lerp(float from, float to, float t) { return LerpUnclamped(from, to, Clamp01(t)); }
constexpr float InverseLerp(float from, float to, float value) {
  return from != to ? Clamp01((value - from) / (to - from)) : 0;
}
constexpr float SmoothStep(float from, float to, float t) {
  t = Clamp01(t);
  t = -2 * t * t * t + 3 * t * t;
  return to * t + from * (1 - t);
}

// Equal but for rounding.
inline bool Approximately(float a, float b) {
  return std::abs(b - a) < std::max(0.000001f * std::max(std::abs(a), std::abs(b)), kSmallestFloat * 8);
}

inline float MoveTowards(float current, float target, float maxDelta) {
  return std::abs(target - current) <= maxDelta ? target : current + Sign(target - current) * maxDelta;
}

// value modulo length, in [0, length].
inline float Repeat(float value, float length) {
  return Clamp(value - std::floor(value / length) * length, 0, length);
}
inline float PingPong(float value, float length) {
  return length - std::abs(Repeat(value, length * 2) - length);
}

// The shortest turn between two angles, in (−180, 180].
inline float DeltaAngle(float current, float target) {
  const float delta = Repeat(target - current, 360);
  return delta > 180 ? delta - 360 : delta;
}
inline float LerpAngle(float from, float to, float t) { return from + DeltaAngle(from, to) * Clamp01(t); }

// A critically damped spring towards a moving target; velocity is kept by the caller between frames.
inline float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime,
                        float maxSpeed = std::numeric_limits<float>::infinity()) {
  smoothTime = std::max(0.0001f, smoothTime);
  const float omega = 2 / smoothTime;
  const float x = omega * deltaTime;
  const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);
  const float change = Clamp(current - target, -maxSpeed * smoothTime, maxSpeed * smoothTime);
  const float goal = current - change;
  const float step = (velocity + omega * change) * deltaTime;
  velocity = (velocity - omega * step) * decay;
  const float result = goal + (change + step) * decay;
  if ((target - current > 0) != (result > target)) return result;
  velocity = 0;  // never overshoots
  return target;
}

}  // namespace core
