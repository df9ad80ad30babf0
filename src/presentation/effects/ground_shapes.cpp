#include "presentation/effects/ground_shapes.h"

#include "engine/core/scene_object.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"

namespace presentation::ground {

using core::Color;
using core::Vector3;

namespace {

constexpr int kCorners = 32;

Vector3 At(int corner, core::Vector2 halfAxes) {
  const float angle = float(corner) / kCorners * 2 * core::kPi;
  return {halfAxes.x * std::sin(angle), 0, halfAxes.y * std::cos(angle)};
}

void Band(render::Solids& solids, core::Vector2 inner, core::Vector2 outer, Color from, Color to) {
  for (int i = 0; i < kCorners; ++i)
    solids.Quad({{At(i, inner), At(i, outer), At(i + 1, outer), At(i + 1, inner)}}, {from, to, to, from});
}

std::shared_ptr<render::Mesh> Taken(render::Solids& solids, std::string name) {
  return std::make_shared<render::Mesh>(solids.Take(std::move(name)));
}

}  // namespace

std::shared_ptr<render::Mesh> Disc(core::Vector2 halfAxes, Color middle, Color rim, float edge) {
  render::Solids solids;
  Band(solids, {}, halfAxes * edge, middle, middle);
  if (edge < 1) Band(solids, halfAxes * edge, halfAxes, middle, rim);
  return Taken(solids, "Disc");
}

std::shared_ptr<render::Mesh> Ring(float innerRadius, float outerRadius, Color color) {
  render::Solids solids;
  Band(solids, {innerRadius, innerRadius}, {outerRadius, outerRadius}, color, color);
  return Taken(solids, "Ring");
}

std::shared_ptr<render::Mesh> Square(Color color) {
  render::Solids solids;
  solids.Quad({{{-0.5f, 0, -0.5f}, {-0.5f, 0, 0.5f}, {0.5f, 0, 0.5f}, {0.5f, 0, -0.5f}}}, color);
  return Taken(solids, "Square");
}

render::MeshRenderer& AddShape(core::SceneObject& object, std::shared_ptr<render::Mesh> mesh, int order) {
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
