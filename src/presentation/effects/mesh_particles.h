#pragma once

#include "presentation/effects/procedural_particles.h"

namespace render {
class Mesh;
}

namespace presentation {

// Picks random points on a mesh, evenly over its area. Where vertices have colours, less red means fewer
// points.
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
  std::vector<float> _areas;  // running total, including each triangle
};

// Lights all over the mesh of its object.
class MeshParticles final : public ProceduralParticles {
 public:
  MeshParticles() : ProceduralParticles(Placement::Surface) {}
  CLONEABLE(MeshParticles)

  int32_t samples = 1;      // places tried for each light; more spread the lights more evenly
  int32_t blinkGroups = 0;  // groups that blink together, by one pattern; 0: each light twinkles by itself

  void Generate() override;

 protected:
  std::optional<core::Bounds> Advance() override;

 private:
  std::optional<core::Bounds> _bounds;  // of the mesh; none: nothing to draw on
};

}  // namespace presentation
