#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/rect.h"
#include "engine/render/material.h"

// Many small flat shapes in one draw, placed and moved by the graphics card.

namespace presentation {

namespace ParticleGeometry {

enum class GeometryType : int32_t { Triangle, Quad, Butterfly, Blade, Grass, Leaf };

// Its corners around the origin, in a square of one metre; three make a triangle.
std::span<const core::Vector2> GetParticleGeometry(GeometryType type);

}  // namespace ParticleGeometry

// What is common to all of them. Settings that change after the start want another Generate.
class ProceduralParticles : public core::Behaviour {
 public:
  static constexpr int32_t kMostParticles = 1'000'000;

  int32_t count = 1000;
  ParticleGeometry::GeometryType geometryType = ParticleGeometry::GeometryType::Quad;
  std::shared_ptr<const render::Material> material = Confetti();
  bool castShadows = true, receiveShadows = true;  // others'; light never does
  float particleSize = 0.1f;

  // Paper in the colours of a celebration, and sparks of light.
  static const std::shared_ptr<const render::Material>& Confetti();
  static const std::shared_ptr<const render::Material>& Sparks();
  // The same in shades of one colour.
  static std::shared_ptr<const render::Material> ConfettiOf(core::Color color);
  static std::shared_ptr<const render::Material> SparksOf(core::Color color);

  virtual void Generate();

 protected:
  // How the shader places particles.
  enum class Placement : int32_t { AroundEye, InBox, Burst, Trail, Surface };

  ProceduralParticles(Placement placement) : _placement(placement) {}
  void Start() override { Generate(); }
  void LateUpdate() final;

  // Before each draw; none is drawn without bounds.
  virtual std::optional<core::Bounds> Advance() = 0;
  virtual int32_t DrawnCount() const { return count; }
  void PlaceInWorld();

  render::Values _block;

 private:
  Placement _placement;
};

// All around the viewer.
class CameraParticles final : public ProceduralParticles {
 public:
  CameraParticles() : ProceduralParticles(Placement::AroundEye) {}
  CLONEABLE(CameraParticles)

 protected:
  std::optional<core::Bounds> Advance() override;
};

// Falling through a box of the object's own space.
class VolumeParticles final : public ProceduralParticles {
 public:
  VolumeParticles() : ProceduralParticles(Placement::InBox) {}
  CLONEABLE(VolumeParticles)

  core::Vector3 volumeBox = core::Vector3::One;
  void Generate() override;

 protected:
  std::optional<core::Bounds> Advance() override;
};

// Bursts out of the object. One that doesn't loop ends with its object.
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

// Marks the way that its object has gone lately.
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
  std::shared_ptr<render::Texture> _points;  // both, for the shader
  float _seed = 0;
  core::Vector3 _lastPoint;
};

}  // namespace presentation
