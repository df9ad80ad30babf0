#include "foundation/client/scene/sprite_particle.h"

#include "engine/core/shared_random.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"

namespace foundation {

using core::Color;
using core::Quaternion;
using core::Vector3;

static float Draw(core::Vector2 range) { return core::SharedRandom::Range(range.x, range.y); }
static Quaternion Turn(float degrees) { return Quaternion::AngleAxis(degrees, Vector3::Forward); }

void SpriteParticle::StartLife(double now) {
  _startTime = now;
  _lifetime = Draw(randomLifetime);
  _scale = Draw(randomScale);
  _turn = Draw(randomRotate);
}

void SpriteParticle::OnEnable() {
  StartLife(core::Time::Now() + Draw(randomDelay));
  const core::Transform& transform = GetTransform();
  _spritePosition = worldSpace ? transform.Position() : transform.LocalPosition();
  _spriteRotation = transform.Rotation();
  _spriteScale = transform.LocalScale();
}

void SpriteParticle::Update() {
  core::Transform& transform = GetTransform();
  const double now = core::Time::Now();
  if (now < _startTime) return transform.SetLocalScale(Vector3::Zero);
  if (now - _startTime > _lifetime) {
    if (!loop) return GetObject().Destroy();
    StartLife(now);
  }
  const float share = _lifetime > 0 ? static_cast<float>(now - _startTime) / _lifetime : 0;

  const Vector3 place = _spritePosition + offset;
  worldSpace ? transform.SetPosition(place) : transform.SetLocalPosition(place);
  Quaternion rotation = billboardMode == BillboardMode::Off ? _spriteRotation * Turn(_turn) : Facing();
  if (!rotateOverLifetime.IsEmpty()) rotation = rotation * Turn(rotateOverLifetime.Evaluate(share));
  transform.SetRotation(rotation);
  transform.SetLocalScale(sizeOverLifetime.IsEmpty() ? _spriteScale * _scale
                                                     : Vector3::One * sizeOverLifetime.Evaluate(share));
  if (auto* sprite = GetObject().Get<render::SpriteRenderer>()) sprite->color = ColorAt(share);
}

Quaternion SpriteParticle::Facing() const {
  const render::Camera* camera = render::Camera::Main();
  if (!camera) return _spriteRotation;
  const Vector3 eye = camera->GetTransform().Position(), own = GetTransform().Position();
  switch (billboardMode) {
    case BillboardMode::BillboardY: return Quaternion::LookRotation({eye.x - own.x, 0, eye.z - own.z});
    case BillboardMode::BillboardXZ: return Quaternion::LookRotation({0, eye.y - own.y, 0}, Vector3::Forward);
    default: return camera->GetTransform().Rotation();
  }
}

Color SpriteParticle::ColorAt(float share) const {
  return share < midddlePoint
             ? Lerp(colorStart, colorMiddle, share / midddlePoint)
             : Lerp(colorMiddle, colorEnd, (share - midddlePoint) / std::max(1 - midddlePoint, 1e-6f));
}

}  // namespace foundation
