#pragma once

#include "presentation/effects/procedural_particles.h"

namespace render {
class Mesh;
}

namespace presentation {

// Random points on a mesh, as many on each part as its area asks for. The red of its corners' colours thins
// them out.
class MeshSampler {
 public:
  explicit MeshSampler(const render::Mesh& mesh);

  struct Point {
    core::Vector3 position, normal;
  };
  Point SamplePoint() const;
  size_t TriangleAt(float area) const;  // from 0 to the total
  float TotalArea() const { return _areas.empty() ? 0 : _areas.back(); }

 private:
  const render::Mesh& _mesh;
  std::vector<float> _areas;  // up to and with each triangle
};

// Lights all over the mesh of its object.
class MeshParticles final : public ProceduralParticles {
 public:
  MeshParticles() : ProceduralParticles(Placement::Surface) {}
  CLONEABLE(MeshParticles)

  int32_t samples = 1;      // places that are tried for each: more of them spread the lights evenly
  int32_t blinkGroups = 0;  // blink together, all by one pattern; 0: each light twinkles by itself

  void Generate() override;

 protected:
  std::optional<core::Bounds> Advance() override;

 private:
  std::optional<core::Bounds> _bounds;  // of the mesh; none: nothing to draw on
};

}  // namespace presentation
