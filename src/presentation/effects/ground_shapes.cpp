/*
 * Builds flat meshes at height 0 and attaches them to scene objects. The plain shapes hand
 * coloured quads to a `Solids` and become shared meshes through Taken(); the textured ring fills
 * its vertex lists itself, as it needs tangents and texture coordinates. AddShape() then gives an
 * object the mesh and a renderer, with one material for all shapes and the draw order left to the
 * caller.
 */
#include "presentation/effects/ground_shapes.h"

#include "engine/core/scene_object.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"
#include "match/simulation/net_projection/ground_area.h"

namespace presentation::ground {

using core::Color;
using core::Vector2;
using core::Vector3;

namespace {

constexpr int kCorners = 32;

Vector3 At(int corner, Vector2 halfAxes) {
  const float angle = float(corner) / kCorners * 2 * core::kPi;
  return {halfAxes.x * std::sin(angle), 0, halfAxes.y * std::cos(angle)};
}

// Lays one quad for each of the 32 steps round the ellipse. The last quad ends at corner 32, a
// full turn, which closes the band.
void Band(render::Solids& solids, Vector2 inner, Vector2 outer, Color from, Color to) {
  for (int i = 0; i < kCorners; ++i)
    solids.Quad({{At(i, inner), At(i, outer), At(i + 1, outer), At(i + 1, inner)}}, {from, to, to, from});
}

std::shared_ptr<render::Mesh> Taken(render::Solids& solids, std::string name) {
  return std::make_shared<render::Mesh>(solids.Take(std::move(name)));
}

}  // namespace

std::shared_ptr<render::Mesh> Disc(Vector2 halfAxes, Color middle, Color rim, float edge) {
  render::Solids solids;
  // With an inner size of zero, two corners of each quad meet at the origin. For half axes of 1
  // and `edge` 0.8, the middle colour reaches 0.8 and the second band blends over the last 0.2.
  Band(solids, {}, halfAxes * edge, middle, middle);
  if (edge < 1) Band(solids, halfAxes * edge, halfAxes, middle, rim);
  return Taken(solids, "Disc");
}

std::shared_ptr<render::Mesh> Ring(float innerRadius, float outerRadius, Color color) {
  render::Solids solids;
  Band(solids, {innerRadius, innerRadius}, {outerRadius, outerRadius}, color, color);
  return Taken(solids, "Ring");
}

std::shared_ptr<render::Mesh> TexturedRing(uint32_t segments, float innerRadius, float outerRadius) {
  auto mesh = std::make_shared<render::Mesh>("TexturedRing");
  const uint32_t count = segments * 2;
  for (uint32_t i = 0; i < segments; ++i) {
    const float angle = 2 * core::kPi / float(segments) * float(i);
    const Vector3 out{std::cos(angle), 0, std::sin(angle)};
    mesh->vertices.insert(mesh->vertices.end(), {out * innerRadius, out * outerRadius});
    mesh->tangents.insert(mesh->tangents.end(), 2, {out.x, 0, out.z, 0});
    mesh->uv.insert(mesh->uv.end(), {{0, 0.5f}, {1, 0.5f}});
    // Segment i owns the inner vertex 2i and the outer one 2i + 1, and borrows the next pair. The
    // remainder ties the last segment to the first: with 4 segments, i = 3 gives 6, 1, 7 and 6, 0,
    // 1.
    for (const uint32_t corner : {0, 3, 1, 0, 2, 3}) mesh->Triangles().push_back((2 * i + corner) % count);
  }
  mesh->normals.assign(count, Vector3::Up);
  mesh->RecalculateBounds();
  return mesh;
}

std::shared_ptr<render::Mesh> Square(Color color) {
  return Rects(std::array{core::Rect{-0.5f, -0.5f, 1, 1}}, color);
}

std::shared_ptr<render::Mesh> Rects(std::span<const core::Rect> rects, Color color) {
  render::Solids solids;
  for (const core::Rect& rect : rects)
    solids.Quad({{{rect.XMin(), 0, rect.YMin()},
                  {rect.XMin(), 0, rect.YMax()},
                  {rect.XMax(), 0, rect.YMax()},
                  {rect.XMax(), 0, rect.YMin()}}},
                color);
  return Taken(solids, "Rects");
}

std::shared_ptr<render::Mesh> Area(const match::GroundArea& area, Color color) {
  render::Solids solids;
  // Repeating the third corner turns the quad into a triangle.
  for (const auto& [a, b, c] : area.Triangles())
    solids.Quad({{{a.x, 0, a.y}, {b.x, 0, b.y}, {c.x, 0, c.y}, {c.x, 0, c.y}}}, color);
  return Taken(solids, "Area");
}

std::shared_ptr<render::Mesh> Line(std::span<const Vector2> points, float width,
                                   std::span<const Color> colors) {
  render::Solids solids;
  const auto sideAt = [&](size_t i) {
    // The direction at a point runs from its predecessor to its successor, or uses the point
    // itself where one is missing. Neighbouring pieces thus share the same side offset at their
    // common point and meet without a gap.
    const Vector2 way = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
    const Vector2 along = way.Normalized() * (width / 2);
    return Vector3{along.y, 0, -along.x};  // to the right
  };
  const auto at = [&](size_t i) { return Vector3{points[i].x, 0, points[i].y}; };
  for (size_t i = 0; i + 1 < points.size(); ++i) {
    const Vector3 side = sideAt(i), next = sideAt(i + 1);
    solids.Quad({{at(i) - side, at(i + 1) - next, at(i + 1) + next, at(i) + side}},
                {colors[i], colors[i + 1], colors[i + 1], colors[i]});
  }
  const auto end = [&](size_t i, float turn) {  // half a disc
    constexpr int corners = 8;
    // `turn` is -1 at the start and 1 at the end, which makes `ahead` point out of the line at
    // both. The rim then runs from one side through `ahead` to the other.
    const Vector3 right = sideAt(i) * turn, ahead{-right.z, 0, right.x};
    const auto rim = [&](int corner) {
      const float angle = float(corner) / corners * core::kPi;
      return at(i) - right * std::cos(angle) + ahead * std::sin(angle);
    };
    // Each quad covers two of the eight steps as a fan around the end point, so four quads fill
    // the half disc.
    for (int k = 0; k < corners; k += 2) solids.Quad({{at(i), rim(k), rim(k + 1), rim(k + 2)}}, colors[i]);
  };
  // A single point has no direction, and for an empty list the index of the last point would wrap
  // round, so the caps need at least two points.
  if (points.size() < 2) return Taken(solids, "Line");
  end(0, -1);
  end(points.size() - 1, 1);
  return Taken(solids, "Line");
}

std::shared_ptr<render::Mesh> Line(std::span<const Vector2> points, float width, Color color) {
  return Line(points, width, std::vector<Color>(points.size(), color));
}

std::shared_ptr<render::Mesh> Joined(std::initializer_list<std::shared_ptr<render::Mesh>> meshes) {
  auto joined = std::make_shared<render::Mesh>("Joined");
  for (const auto& mesh : meshes) joined->Append(*mesh);
  // Has to follow the appending, so that the bounds cover the vertices of each mesh.
  joined->RecalculateBounds();
  return joined;
}

render::MeshRenderer& AddShape(std::string name, core::Transform& parent, std::shared_ptr<render::Mesh> mesh,
                               int order) {
  return AddShape(core::SceneObject::Create(std::move(name), &parent), std::move(mesh), order);
}

render::MeshRenderer& AddShape(core::SceneObject& object, std::shared_ptr<render::Mesh> mesh, int order) {
  // Made on the first call and then handed to each renderer created here, so a change to this
  // material concerns them all.
  static const auto material = [] {
    auto made = std::make_shared<render::Material>(render::Toon(), render::Queue::Transparent - 10);
    made->name = "Ground";
    made->SetFloat("_OutlineWidth", 0);
    return made;
  }();
  object.Add<render::MeshFilter>(std::move(mesh));
  auto& renderer = object.Add<render::MeshRenderer>(material);
  renderer.castShadows = false;
  renderer.sortingOrder = order;
  return renderer;
}

}  // namespace presentation::ground
