/*
 * Finds the point of a sphere, box or capsule that is nearest to a point in the world, and keeps
 * the list of enabled colliders. Touches hands World::Touch the two Nearest functions, so it needs
 * no code for each pair of shapes. Enabling a collider also starts World, and disabling it makes
 * World forget it.
 */
#include "engine/physics/collider.h"

#include "engine/core/scene_object.h"
#include "engine/physics/world.h"

namespace physics {

using core::Vector3;

namespace {

std::vector<Collider*>& Running() {
  static std::vector<Collider*> running;
  return running;
}

Vector3 NearestOfBall(Vector3 center, float radius, Vector3 point) {
  const Vector3 way = point - center;
  const float distance = way.Magnitude();
  // With radius 2 and distance 8, the way shrinks to a quarter. The center itself takes the first
  // branch, so nothing is divided by 0.
  return distance <= radius ? point : center + way * (radius / distance);
}

float Largest(Vector3 v) { return std::max({std::abs(v.x), std::abs(v.y), std::abs(v.z)}); }

}  // namespace

// Do not enable or disable colliders while looping over the span: it views the live list.
std::span<Collider* const> Collider::All() { return Running(); }

void Collider::OnEnable() {
  World::Start();
  Running().push_back(this);
}
void Collider::OnDisable() {
  std::erase(Running(), this);
  World::Forget(*this);
}

bool Collider::Touches(const Collider& other) const {
  return World::Touch([this](Vector3 p) { return Nearest(p); }, [&](Vector3 p) { return other.Nearest(p); },
                      other.GetTransform().Position());
}

Vector3 SphereCollider::Nearest(Vector3 point) const {
  return NearestOfBall(GetTransform().ToWorld(center), radius * Largest(GetTransform().WorldScale()), point);
}

Vector3 BoxCollider::Nearest(Vector3 point) const {
  const core::Quaternion turn = GetTransform().Rotation();
  const Vector3 middle = GetTransform().ToWorld(center), half = Scale(size, GetTransform().WorldScale()) / 2;
  const Vector3 local = Inverse(turn) * (point - middle);
  const Vector3 inside = Max(-half, Min(local, half));
  // A point inside is returned as it came, without the rounding of turning it there and back.
  return inside.x == local.x && inside.y == local.y && inside.z == local.z ? point : middle + turn * inside;
}

Vector3 CapsuleCollider::Nearest(Vector3 point) const {
  const Vector3 scale = GetTransform().WorldScale();
  // The round ends' centers lie this half from the middle: 2 / 2 - 0.5 = 0.5 by default at scale
  // 1. A height below the diameter gives 0, which makes a sphere.
  const float thick = radius * Largest(scale), half = std::max(0.f, height * Largest(scale) / 2 - thick);
  const Vector3 middle = GetTransform().ToWorld(center),
                along = GetTransform().Rotation() * axis.Normalized();
  return NearestOfBall(middle + along * core::Clamp(Dot(point - middle, along), -half, half), thick, point);
}

}  // namespace physics
