#include "engine/physics/sphere_body.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/physics/collider.h"
#include "engine/physics/world.h"

namespace physics {

using core::Vector3;

Vector3 SphereBody::Position() const { return GetTransform().Position(); }
void SphereBody::SetPosition(Vector3 position) { GetTransform().SetPosition(position); }

void SphereBody::Step() {
  constexpr float Skin = 0.0001f;  // metres kept between the ball and a surface
  const auto* ball = GetObject().Get<SphereCollider>();
  const float step = core::Time::Delta();
  const float resting =
      0.1f + 1.2f * World::Gravity.Magnitude() * step;  // m/s; below this speed the ball no longer bounces
  velocity += (std::exchange(_force, Vector3()) / mass + (usesGravity ? World::Gravity : Vector3())) * step;
  velocity *= std::max(0.f, 1 - drag * step);

  const core::Ref<SphereBody> self = this;
  Vector3 place = Position();
  float left = step;
  for (int bounce = 0; bounce < 6 && left > 1e-6f && velocity.SqrMagnitude() > 1e-8f; ++bounce) {
    const float speed = velocity.Magnitude();
    const auto hits =
        ball ? World::SphereCastAll(place, ball->radius, velocity, speed * left,
                                    {.layers = layers, .atStart = Filter::AtStart::Hit, .without = ball})
             : std::vector<Hit>();
    // A surface that the ball already touches stops it only if the ball moves towards that surface.
    const auto hit =
        std::ranges::find_if(hits, [&](const Hit& one) { return Dot(velocity, one.normal) < 0; });
    if (hit == hits.end()) {
      place += velocity * left;
      break;
    }
    place += velocity * (hit->distance / speed) + hit->normal * Skin;
    left -= hit->distance / speed;

    Collider& other = *hit->collider;
    const Vector3 before = velocity;
    const float into = -Dot(velocity, hit->normal);
    const Vector3 along = velocity + hit->normal * into;
    // The velocity includes gravity for the whole step, but at the bounce a part of the step is still to
    // come. Without this correction, balls would bounce for ever.
    const float ahead = usesGravity ? Dot(World::Gravity, hit->normal) * left : 0;
    const bool jumps = into + ahead > resting;
    const float up = jumps ? (into + ahead) * (ball->bounciness + other.bounciness) / 2 : 0;
    // Friction can't take more than the push against the surface allows.
    const float slip = along.Magnitude(),
                lost = std::min(slip, (into + up) * (ball->friction + other.friction) / 2);
    velocity = (slip > 0 ? along * (1 - lost / slip) : along) + hit->normal * (jumps ? up + ahead : 1e-4f);
    SetPosition(place);
    if (jumps) Collided({other, before, hit->point, hit->normal});
    if (!self || !IsRunning()) return;
    place = Position();  // a collision handler may have moved the ball
  }
  SetPosition(place);
}

}  // namespace physics
