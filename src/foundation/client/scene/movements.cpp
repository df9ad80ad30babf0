#include "foundation/client/scene/movements.h"

#include "engine/core/functions.h"
#include "engine/core/time.h"
#include "engine/core/transform.h"

namespace foundation {

using core::Quaternion;
using core::Vector2;
using core::Vector3;

namespace {

// Smooth random values from 0 to 1: random slopes at whole coordinates, blended in between.
float Noise(Vector2 at) {
  const float left = std::floor(at.x), below = std::floor(at.y);
  const auto slope = [&](float right, float up) {
    uint32_t hash =
        uint32_t(int64_t(left + right)) * 0x9E3779B1u ^ uint32_t(int64_t(below + up)) * 0x85EBCA77u;
    hash = (hash ^ hash >> 15) * 0x2C1B3C6Du;
    const float turn = float(hash >> 8) * (2 * core::kPi / (1 << 24));
    return std::cos(turn) * (at.x - left - right) + std::sin(turn) * (at.y - below - up);
  };
  const auto ease = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
  const float x = ease(at.x - left), y = ease(at.y - below);
  const float value = core::LerpUnclamped(core::LerpUnclamped(slope(0, 0), slope(1, 0), x),
                                          core::LerpUnclamped(slope(0, 1), slope(1, 1), x), y);
  return core::Clamp01(value * 0.7071f + 0.5f);
}

}  // namespace

void AllwaysLookingUp::LateUpdate() {
  const Vector3 up = GetTransform().Up();
  if (up.z < 0.99f)
    GetTransform().SetRotation(Quaternion::FromTo(up, Vector3::Up) * GetTransform().Rotation());
}

void BounceAnimator::Update() {
  const auto now = static_cast<float>(core::Time::Now());
  const Vector3 wave{std::sin(now * speed.x), std::sin(now * speed.y), std::sin(now * speed.z)};
  GetTransform().SetLocalRotation(Quaternion::Euler(Scale(wave, angle)));
  const Vector3 way = Scale(wave, pos);
  GetTransform().SetLocalPosition({way.x, std::abs(way.y), way.z});
}

void RandomOscillate::Update() {
  const Vector3 hanging = Vector3{offset.x, -1, offset.y}.Normalized();
  const Vector3 axis =
      offset.SqrMagnitude() > 0.01f ? Cross(hanging, Vector3::Down).Normalized() : Vector3::Forward;
  const Vector3 at = GetTransform().Position();
  const float passed = static_cast<float>(core::Time::Now()) * speed;
  const float wave =
      simpleAnim ? std::sin((at.x + at.z) * 0.3f + passed) : 2 * Noise({at.x + passed, at.z}) - 1;
  GetTransform().SetRotation(Quaternion::AngleAxis(angle + amplitude * wave, axis));
}

void SpinObject::Update() {
  const Quaternion step = Quaternion::AngleAxis(-core::Time::Delta() * Speed, Vector3::Up);
  GetTransform().SetLocalRotation((GetTransform().LocalRotation() * step).Normalized());
}

}  // namespace foundation
