/*
 * Scatters lights over a mesh. Generate() samples points with their normals through a temporary
 * MeshSampler, packs them into a texture for the particle shader and adds a blink pattern;
 * Advance() then only refreshes the object's matrix and the bounds. `_bounds` links the two: while
 * it is empty, nothing is drawn.
 */
#include "presentation/effects/mesh_particles.h"

#include "engine/core/scene_object.h"
#include "engine/core/shared_random.h"
#include "engine/render/effects.h"
#include "engine/render/renderer.h"

namespace presentation {

using core::SharedRandom;
using core::Vector3;

MeshSampler::MeshSampler(const render::Mesh& mesh) : _mesh(mesh) {
  const auto& corners = mesh.Triangles();
  const bool isMasked = mesh.colors.size() == mesh.vertices.size();
  float total = 0;
  for (size_t i = 0; i + 2 < corners.size(); i += 3) {
    const uint32_t a = corners[i], b = corners[i + 1], c = corners[i + 2];
    float area =
        Cross(mesh.vertices[b] - mesh.vertices[a], mesh.vertices[c] - mesh.vertices[a]).Magnitude() / 2;
    // Weights the area by the mean red of the corners, so a triangle without red adds nothing to
    // the running total.
    if (isMasked) area *= (mesh.colors[a].r + mesh.colors[b].r + mesh.colors[c].r) / 3;
    _areas.push_back(total += area);
  }
}

// Needs at least one triangle. With running totals 2 and 5, an area of 1 or 2 finds triangle 0 and
// 3 finds triangle 1; the limit catches a value rounded above the total.
size_t MeshSampler::TriangleAt(float area) const {
  const auto found = std::ranges::lower_bound(_areas, area);
  return std::min(size_t(found - _areas.begin()), _areas.size() - 1);
}

MeshSampler::Point MeshSampler::SamplePoint() const {
  const size_t triangle = TriangleAt(SharedRandom::Range(0.f, TotalArea()));
  // The square root keeps the points even: a random 0.25 gives `edge` 0.5, and the part of the
  // triangle up to half way from the first corner holds just a quarter of its area. Without it,
  // points would crowd at that corner.
  const float u = SharedRandom::Value(), edge = std::sqrt(SharedRandom::Value());
  const std::array<float, 3> weights{1 - edge, (1 - u) * edge, u * edge};
  Point point;
  for (size_t i = 0; i < 3; ++i) {
    const uint32_t corner = _mesh.Triangles()[triangle * 3 + i];
    point.position += _mesh.vertices[corner] * weights[i];
    point.normal += _mesh.normals[corner] * weights[i];
  }
  return point;
}

void MeshParticles::Generate() {
  // Has to come first, as it limits `count`, which the loop below relies on.
  ProceduralParticles::Generate();
  _bounds.reset();
  const auto* filter = GetObject().Get<render::MeshFilter>();
  const render::Mesh* mesh = filter ? filter->SharedMesh().get() : nullptr;
  if (!mesh || mesh->Triangles().empty() || mesh->normals.empty()) return;
  _bounds = mesh->bounds;

  const MeshSampler sampler(*mesh);
  std::vector<core::Vector4> points;
  std::vector<Vector3> places;
  const auto room = [&](const MeshSampler::Point& point) {  // squared distance to the nearest particle
    float nearest = std::numeric_limits<float>::max();
    // Measured with the object's scale applied, so that a stretched object still gets evenly
    // spread lights.
    for (const Vector3& other : places)
      nearest = std::min(
          nearest, (GetTransform().LocalToWorld().MultiplyVector(other - point.position)).SqrMagnitude());
    return nearest;
  };
  for (int32_t i = 0; i < count; ++i) {
    MeshSampler::Point best = sampler.SamplePoint();
    // Keeps the candidate farthest from the lights already placed. For the first light all
    // candidates have the same room, so the first one stays. The work grows with the square of
    // `count`.
    for (int32_t sample = 1; sample < samples; ++sample)
      if (const MeshSampler::Point other = sampler.SamplePoint(); room(other) > room(best)) best = other;
    const auto& [position, normal] = best;
    if (samples > 1) places.push_back(position);
    // Two entries a light, position then normal: the shader reads them at twice the particle's
    // number and the one after.
    points.push_back({position.x, position.y, position.z, 0});
    points.push_back({normal.x, normal.y, normal.z, 0});
  }
  _block.SetTexture("_Points", render::PackVectors(points));

  // The shader finds step 21 in vector 5, component 1.
  std::array<core::Vector4, 16> pattern;  // 64 steps, of which one in four shines on average
  for (core::Vector4& steps : pattern)
    for (float* step : {&steps.x, &steps.y, &steps.z, &steps.w}) *step = SharedRandom::Range(0, 4) == 3;
  _block.SetVectors("_BlinkPattern", pattern);
  _block.SetInt("_BlinkGroups", blinkGroups);
}

std::optional<core::Bounds> MeshParticles::Advance() {
  if (!_bounds) return std::nullopt;
  PlaceInWorld();
  return render::Transformed(*_bounds, GetTransform().LocalToWorld());
}

}  // namespace presentation
