#include "assets/procedural/football_goal.h"

#include "assets/characters/look.h"
#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"

namespace assets {

using core::Color;
using core::SceneObject;
using core::Vector3;
using render::Solids;

namespace {

std::shared_ptr<render::Texture> GoalNetPattern() {
  constexpr int size = 32, thread = 4;
  auto texture = std::make_shared<render::Texture>(size, size);
  texture->wrap = render::Wrap::Repeat;
  texture->filter = render::Filter::Smooth;
  for (int y = 0; y < size; ++y)
    for (int x = 0; x < size; ++x)
      texture->SetPixel(x, y, Color::White.WithAlpha(x < thread || y < thread ? 0.8f : 0.1f));
  return texture;
}

// Each side of the net is a mesh of its own, flat until a ball bulges it. It is visible from inside the goal.
SceneObject& AddGoalNet(SceneObject& goal, core::Vector2 size,
                        const std::shared_ptr<render::Material>& look) {
  constexpr float mesh = 0.22f;
  const int columns = core::RoundToInt32(size.x / mesh), rows = core::RoundToInt32(size.y / mesh);
  Solids net;
  std::vector<core::Vector2> uv;
  for (int column = 0; column < columns; ++column)
    for (int row = 0; row < rows; ++row) {
      std::array<Vector3, 4> corners;
      for (size_t i = 0; const auto& [right, up] : {std::pair(0, 0), {0, 1}, {1, 1}, {1, 0}}) {
        const core::Vector2 knot{float(column + right), float(row + up)};
        corners[i++] = {size.x * (knot.x / float(columns) - 0.5f), size.y * knot.y / float(rows), 0};
        uv.push_back(knot);
      }
      net.Quad(corners, Color::White);
    }
  render::Mesh made = net.Take("GoalNet");
  made.uv = std::move(uv);
  SceneObject& object = SceneObject::Create("Net", &goal.GetTransform());
  object.Add<render::MeshFilter>(std::make_shared<render::Mesh>(std::move(made)));
  object.Add<render::MeshRenderer>(look).castShadows = false;
  return object;
}

void AddGoalNets(SceneObject& goal, core::Vector2 size) {
  constexpr float depth = kFootballGoalDepth;
  auto look = std::make_shared<render::Material>(render::Toon(), render::Queue::Transparent);
  look->name = "GoalNet";
  look->SetFloat("_OutlineWidth", 0);
  look->SetTexture("_MainTex", GoalNetPattern());
  const auto add = [&](core::Vector2 ofNet, Vector3 place, Vector3 outwards, Vector3 up) {
    core::Transform& net = AddGoalNet(goal, ofNet, look).GetTransform();
    net.SetLocalPosition(place);
    net.SetLocalRotation(core::Quaternion::LookRotation(outwards, up));
  };
  add(size, {0, 0, depth}, Vector3::Forward, Vector3::Up);
  for (const Vector3 side : {Vector3::Left, Vector3::Right})
    add({depth, size.y}, side * (size.x / 2) + Vector3::Forward * (depth / 2), side, Vector3::Up);
  add({size.x, depth}, {0, size.y, depth}, Vector3::Up, Vector3::Back);
}

}  // namespace

SceneObject& CreateFootballGoal(core::Vector2 size, core::Transform* parent) {
  constexpr float depth = kFootballGoalDepth, post = 0.07f;
  SceneObject& object = SceneObject::Create("FootballGoal", parent);
  Solids frame;
  const float x = size.x / 2 + post, top = size.y + post;
  const std::array front{Vector3{-x, 0, 0}, Vector3{-x, top, 0}, Vector3{x, top, 0}, Vector3{x, 0, 0}};
  frame.Tube(front, post, false, PaintNamed("white"), 10);
  const std::array back{Vector3{-x, 0, depth}, Vector3{-x, top, depth}, Vector3{x, top, depth},
                        Vector3{x, 0, depth}};
  frame.Tube(back, post / 2, false, PaintNamed("steel"), 6);
  for (const float side : {-x, x}) {
    const std::array bar{Vector3{side, top, 0}, Vector3{side, top, depth}};
    frame.Tube(bar, post / 2, false, PaintNamed("steel"), 6);
  }
  object.Add<render::MeshFilter>(std::make_shared<render::Mesh>(frame.Take(object.name)));
  object.Add<render::MeshRenderer>(std::make_shared<render::Material>());
  AddGoalNets(object, size);
  return object;
}

}  // namespace assets
