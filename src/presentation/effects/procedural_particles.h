#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/rect.h"
#include "engine/render/material.h"

// Many small flat shapes in one draw, placed and moved by the graphics card.

namespace presentation {

namespace ParticleGeometry {

enum class GeometryType : int32_t { Triangle, Quad, Butterfly, Blade, Grass, Leaf };

// Returns the shape's corners around the origin, in a square of one metre. Every three make a triangle.
std::span<const core::Vector2> GetParticleGeometry(GeometryType type);

}  // namespace ParticleGeometry

// The base of all kinds of particles. Settings that change after the start need another Generate.
class ProceduralParticles : public core::Behaviour {
 public:
  static constexpr int32_t kMaxParticles = 1'000'000;

  int32_t count = 1000;
  ParticleGeometry::GeometryType geometryType = ParticleGeometry::GeometryType::Quad;
  std::shared_ptr<const render::Material> material = Confetti();
  bool castShadows = true, receiveShadows = true;  // particles of light ignore both
  float particleSize = 0.1f;

  // Paper in the colours of a celebration, and sparks of light.
  static const std::shared_ptr<const render::Material>& Confetti();
  static const std::shared_ptr<const render::Material>& Sparks();
  // Confetti and sparks in shades of one colour.
  static std::shared_ptr<const render::Material> ConfettiOf(core::Color color);
  static std::shared_ptr<const render::Material> SparksOf(core::Color color);

  virtual void Generate();

 protected:
  // How the shader places particles.
  enum class Placement : int32_t { AroundEye, InBox, Burst, Trail, Surface };

  ProceduralParticles(Placement placement) : _placement(placement) {}
  void Start() override { Generate(); }
  void LateUpdate() final;

  // Called before each draw. Returns the particles' bounds, or nullopt to draw none.
  virtual std::optional<core::Bounds> Advance() = 0;
  virtual int32_t DrawnCount() const { return count; }
  void PlaceInWorld();

  render::Values _block;

 private:
  Placement _placement;
};

// Particles all around the viewer.
class CameraParticles final : public ProceduralParticles {
 public:
  CameraParticles() : ProceduralParticles(Placement::AroundEye) {}
  CLONEABLE(CameraParticles)

 protected:
  std::optional<core::Bounds> Advance() override;
};

// Particles that fall through a box around the object.
class VolumeParticles final : public ProceduralParticles {
 public:
  VolumeParticles() : ProceduralParticles(Placement::InBox) {}
  CLONEABLE(VolumeParticles)

  core::Vector3 volumeBox = core::Vector3::One;
  void Generate() override;

 protected:
  std::optional<core::Bounds> Advance() override;
};

// Particles that burst out of the object. Without `loop`, the object is destroyed afterwards.
class RadialParticles final : public ProceduralParticles {
 public:
  RadialParticles() : ProceduralParticles(Placement::Burst) {}
  CLONEABLE(RadialParticles)

  float size = 1, duration = 1;  // across, in metres; seconds
  bool loop = false, randomizeOnStart = false;
  void Generate() override;

 protected:
  void Start() override;
  std::optional<core::Bounds> Advance() override;

 private:
  float _currentTime = 0;
};

// Marks where its object has moved lately.
class TrailParticles final : public ProceduralParticles {
 public:
  TrailParticles() : ProceduralParticles(Placement::Trail) { count = 16; }
  CLONEABLE(TrailParticles)

  float lifetime = 1, minDist = 0.1f;  // seconds, metres
  void Generate() override;

 protected:
  std::optional<core::Bounds> Advance() override;
  int32_t DrawnCount() const override { return int32_t(_trailPoints.size()); }

 private:
  std::vector<core::Vector4> _trailPoints;  // w: seconds left to live
  std::vector<float> _trailSeeds;
  std::shared_ptr<render::Texture> _points;  // both lists above, for the shader
  float _seed = 0;
  core::Vector3 _lastPoint;
};

}  // namespace presentation
