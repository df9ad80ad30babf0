/*
 * Spawns copies of effect templates at irregular intervals. The source's Update() keeps the clock
 * and calls the virtual Spawn(), which puts an explosion in a box or launches a projectile; the
 * projectile then moves itself, and at the end of its lifetime it leaves an explosion and destroys
 * its object.
 */
#include "presentation/effects/fireworks.h"

#include "engine/core/shared_random.h"
#include "engine/core/time.h"

namespace presentation {

using core::Quaternion;
using core::SharedRandom;
using core::Vector3;

namespace {

constexpr float kFrameRate = 60;  // `gravity` was tuned at this rate

const core::SceneObject& Any(const EffectTemplates& templates) {
  return *templates[size_t(SharedRandom::Range(0, int32_t(templates.size())))];
}

}  // namespace

void FireworksSource::Start() { _startTime = core::Time::Now(); }

void FireworksSource::Update() {
  const double now = core::Time::Now();
  if (now - _startTime <= double(_nextSpawnTime)) return;
  _startTime = now;
  // The rate is only ever lowered, so the gap is at least 1 / rate: rate 2 with randomRate 0.5
  // gives 0.5 to 1 second.
  _nextSpawnTime = 1 / (rate - SharedRandom::Range(0.f, rate * randomRate));
  Spawn();
}

void FireworksBox::Spawn() {
  if (explosions.empty()) return;
  const auto share = [] { return SharedRandom::Range(-0.5f, 0.5f); };
  const core::SceneObject& explosion = Any(explosions);
  const float x = share(), y = share(), z = share();
  core::Instantiate(explosion, GetTransform().Position() + Scale(size, {x, y, z}), Quaternion::Identity);
}

void FireworksEmitter::Spawn() {
  if (projectiles.empty()) return;
  const core::Transform& place = GetTransform();
  const float tilt = SharedRandom::Range(0.f, randomAngle), spin = SharedRandom::Range(0.f, 360.f);
  // The rightmost turn applies first: the tilt leans the emitter's upward axis, then the spin
  // carries it round the cone.
  core::Instantiate(Any(projectiles), place.Position(),
                    Quaternion::AngleAxis(spin, place.Up()) * Quaternion::AngleAxis(tilt, place.Forward()) *
                        place.Rotation());
}

void FireworksProjectile::Update() {
  const float step = core::Time::Delta();
  _time += step;
  core::Transform& place = GetTransform();
  if (_time > lifetime) {
    if (!explosions.empty()) core::Instantiate(Any(explosions), place.Position(), Quaternion::Identity);
    GetObject().Destroy();
    return;
  }
  // At a step of 1/60 s the last two factors cancel out, leaving gravity times the square of the
  // flight time.
  const float fall = gravity * _time * _time * step * kFrameRate;
  place.SetPosition(place.Position() + place.Up() * (step * velocity) + Vector3::Down * fall);
}

}  // namespace presentation
