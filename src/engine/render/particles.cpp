#include "engine/render/particles.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/effects.h"
#include "engine/render/recorder.h"

namespace render {

using core::Vector3;

namespace {

const std::shared_ptr<Texture>& SoftDot() {
  static const auto dot = [] {
    constexpr int Size = 32;
    auto texture = std::make_shared<Texture>(Size, Size);
    for (int y = 0; y < Size; ++y)
      for (int x = 0; x < Size; ++x) {
        const float distance =
            std::hypot(float(x) + 0.5f - Size / 2, float(y) + 0.5f - Size / 2) / (Size / 2);
        texture->SetPixel(x, y, core::Color::White.WithAlpha(core::SmoothStep(1, 0, distance)));
      }
    return texture;
  }();
  return dot;
}

}  // namespace

template <class F>
void ParticleSystem::ForAll(bool withChildren, F&& action) {
  if (!withChildren) return action(*this);
  for (ParticleSystem* system : GetObject().GetAllInChildren<ParticleSystem>()) action(*system);
}

void ParticleSystem::Play(bool withChildren) {
  ForAll(withChildren, [](ParticleSystem& system) {
    if (system._playing) return;
    system._playing = true;
    system._time = -system.delay;
    system._due = 0;
    if (system.emits && system.delay <= 0) system.Emit(system.burst);
  });
}
void ParticleSystem::Stop(bool withChildren) {
  ForAll(withChildren, [](ParticleSystem& system) { system._playing = false; });
}
void ParticleSystem::Clear(bool withChildren) {
  ForAll(withChildren, [](ParticleSystem& system) { system._particles.clear(); });
}

void ParticleSystem::OnEnable() {
  Renderer::OnEnable();
  _seed = uint32_t(GetLife().Key() * 2654435761u) | 1;
  _place = GetTransform().Position();
  if (playOnAwake) Play(false);
}

float ParticleSystem::Random() {
  _seed ^= _seed << 13;
  _seed ^= _seed >> 17;
  _seed ^= _seed << 5;
  return float(_seed >> 8) / float(1 << 24);
}

void ParticleSystem::Emit(int count) {
  const auto& toWorld = GetTransform().LocalToWorld();
  for (int i = 0; i < count && _particles.size() < most; ++i) {
    Vector3 place, direction = Vector3::Forward;
    const float turn = Random() * 2 * core::kPi;
    if (shape == Shape::Box) {
      place = Scale(box, {Random() - 0.5f, Random() - 0.5f, Random() - 0.5f});
    } else if (shape == Shape::Cone) {
      const float out = std::sqrt(Random()), tilt = out * angle * core::kDegreesToRadians;
      const Vector3 side{std::cos(turn), std::sin(turn), 0};
      place = side * (out * radius);
      direction = side * std::sin(tilt) + Vector3::Forward * std::cos(tilt);
    } else {
      const float height = Random() * 2 - 1, out = std::sqrt(1 - height * height);
      direction = {std::cos(turn) * out, height, std::sin(turn) * out};
      place = direction * (std::cbrt(Random()) * radius);
    }
    Vector3 velocity = direction * Pick(speed);
    if (!moveWithObject) {
      place = toWorld.MultiplyPoint3x4(place);
      velocity = GetTransform().Rotation() * velocity;
    }
    const float life = std::max(Pick(lifetime), 0.001f);
    _particles.push_back({place, velocity, 0, life, Pick(size), Pick(rotation), Pick(spin),
                          Lerp(color, otherColor, Random())});
  }
}

// Emits a long frame's particles as several short frames would have: spread along the way that the object has
// come. The last of them has flown the longest.
void ParticleSystem::EmitDuring(float seconds, Vector3 way, int count) {
  const size_t before = _particles.size();
  Emit(count);
  for (size_t i = before; i < _particles.size(); ++i) {
    Particle& particle = _particles[i];
    const float since = float(i - before) / float(count);  // share of the frame
    particle.age = since * seconds;
    particle.place += particle.speed * particle.age;
    if (!moveWithObject) particle.place -= way * since;
  }
}

void ParticleSystem::Update() { Simulate(core::Time::Delta() * playbackSpeed); }

void ParticleSystem::Simulate(float seconds) {
  const Vector3 place = GetTransform().Position(), way = place - std::exchange(_place, place);
  const float slower = std::max(0.f, 1 - drag * seconds);
  for (Particle& particle : _particles) {
    particle.age += seconds;
    particle.speed = (particle.speed + Vector3::Down * (gravity * seconds)) * slower;
    particle.place += particle.speed * seconds;
    particle.rotation += particle.spin * seconds;
  }
  std::erase_if(_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
  if (!_playing) return;
  if (_time < 0) {
    _time = std::min(_time + seconds, 0.f);
    if (_time == 0 && emits) Emit(burst);
    return;
  }

  const float during = looping ? seconds : core::Clamp(duration - _time, 0, seconds);
  if (emits) _due += during * Pick(rate);
  const int count = core::TruncToInt32(_due + 0.001f);  // rounding may leave the sum just below an integer
  _due -= float(count);
  EmitDuring(seconds, way, count);
  _time += seconds;
  if (_time < duration) return;
  if (!looping) {
    _playing = false;
  } else if (duration > 0) {
    _time = std::fmod(_time, duration);
    if (emits) Emit(burst);
  }
}

core::Bounds ParticleSystem::WorldBounds() const {
  if (_particles.empty()) return {GetTransform().Position(), {}};
  core::Bounds bounds{_particles[0].place, {}};
  float largest = 0;
  for (const Particle& particle : _particles) {
    bounds.Encapsulate(particle.place);
    largest = std::max(largest, particle.size + particle.speed.Magnitude() * stretch);
  }
  bounds.extents += Vector3::One * largest;
  return moveWithObject ? Transformed(bounds, GetTransform().LocalToWorld()) : bounds;
}

void ParticleSystem::Draw(Recorder& recorder) const {
  const auto flat = [](core::Vector4 v) { return Vector3{v.x, v.y, v.z}; };
  const Vector3 right = flat(recorder.View().right), up = flat(recorder.View().up);
  const core::Matrix4x4* place = moveWithObject ? &GetTransform().LocalToWorld() : nullptr;
  auto& corners = recorder.Corners();
  for (const Particle& particle : _particles) {
    const float t = particle.age / particle.lifetime;
    const float half = particle.size / 2 * (sizeOverLife.IsEmpty() ? 1 : sizeOverLife.Evaluate(t));
    const auto bytes = (particle.color * colorOverLife.Evaluate(t)).Bytes();
    const Vector3 center = place ? place->MultiplyPoint3x4(particle.place) : particle.place;
    const float angle = particle.rotation * core::kDegreesToRadians, c = std::cos(angle), s = std::sin(angle);
    Vector3 x = (right * c + up * s) * half, y = (up * c - right * s) * half;
    if (stretch > 0) {
      const Vector3 way = place ? place->MultiplyVector(particle.speed) : particle.speed;
      y = way.Normalized() * (half + way.Magnitude() * stretch / 2);
      x = Cross(recorder.Eye() - center, y).Normalized() * half;
    }
    corners.insert(corners.end(), {{center - x - y, {0, 0}, bytes},
                                   {center - x + y, {0, 1}, bytes},
                                   {center + x - y, {1, 0}, bytes},
                                   {center + x + y, {1, 1}, bytes}});
  }
  recorder.AddQuads(*this, WorldBounds().center, BlendedGlow(), texture ? texture.get() : SoftDot().get());
}

}  // namespace render
