#pragma once

#include "engine/core/curve.h"
#include "engine/core/gradient.h"
#include "engine/render/renderer.h"

namespace render {

struct Span {  // each particle gets a random value in this range
  float from = 0, to = 0;
  Span() = default;
  Span(float value) : from(value), to(value) {}
  Span(float from, float to) : from(from), to(to) {}
};

struct ParticleSettings {
  float duration = 1;  // of the emission, in seconds
  float delay = 0;     // before the emission, in seconds
  float playbackSpeed = 1;
  bool looping = true, playOnAwake = true;
  bool emits = true;  // off: time goes on, but nothing new comes
  Span rate = 10;     // particles a second
  int burst = 0;      // at the start, and with each loop
  size_t most = 1000;

  // In seconds, metres a second, metres, degrees, and degrees a second.
  Span lifetime = 1, speed = 1, size = 0.1f, rotation = 0, spin = 0;
  core::Color color = core::Color::White;
  core::Color otherColor = core::Color::White;  // each particle's colour lies between the two
  core::Gradient colorOverLife;
  core::Curve sizeOverLife;  // empty: constant
  float gravity = 0;         // metres a second, each second
  float drag = 0;            // share of the speed lost in a second
  float stretch = 0;         // lengthens the picture by the distance flown in this many seconds
  bool moveWithObject = false;

  // Particles start inside `radius` and fly away from its centre, or inside a cone along the object's forward
  // direction, or from a box.
  enum class Shape : uint8_t { Sphere, Cone, Box };
  Shape shape = Shape::Cone;
  float radius = 0.1f, angle = 25;
  core::Vector3 box = core::Vector3::One;
};

// Many small flying pictures. Play, Stop and Clear also apply to the particle systems below its object.
class ParticleSystem : public Renderer, public ParticleSettings {
 public:
  ParticleSystem() { castShadows = false; }
  ParticleSystem(const ParticleSystem& other)
      : Renderer(other), ParticleSettings(other), texture(other.texture) {}
  CLONEABLE(ParticleSystem)

  std::shared_ptr<Texture> texture;  // null: a soft dot

  void Play(bool withChildren = true);
  void Stop(bool withChildren = true);  // emits no more; existing particles live on
  void Clear(bool withChildren = true);
  void Emit(int count);
  void Simulate(float seconds);

  bool IsPlaying() const { return _playing; }
  bool IsAlive() const { return _playing || !_particles.empty(); }
  size_t ParticleCount() const { return _particles.size(); }

  core::Bounds WorldBounds() const override;
  void Draw(Recorder& recorder) const override;

 protected:
  void OnEnable() override;
  void Update() override;

 private:
  struct Particle {
    core::Vector3 place, speed;
    float age, lifetime, size, rotation, spin;
    core::Color color;
  };
  template <class F>
  void ForAll(bool withChildren, F&& action);
  void EmitDuring(float seconds, core::Vector3 way, int count);
  float Random();  // 0 to 1
  float Pick(Span span) { return span.from + (span.to - span.from) * Random(); }

  std::vector<Particle> _particles;
  float _time = 0, _due = 0;  // seconds since Play; particles still to be emitted
  core::Vector3 _place;       // of the object in the last frame
  uint32_t _seed = 1;
  bool _playing = false;
};

}  // namespace render
