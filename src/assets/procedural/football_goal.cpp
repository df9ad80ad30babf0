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

// Its faces are seen from within.
void AddGoalNet(SceneObject& goal, core::Vector2 size) {
  constexpr float mesh = 0.22f, depth = kFootballGoalDepth;
  Solids net;
  std::vector<core::Vector2> uv;
  const float x = size.x / 2, top = size.y;
  const auto face = [&](const std::array<Vector3, 4>& corners) {
    net.Quad(corners, Color::White);
    const float width = Distance(corners[0], corners[3]) / mesh,
                height = Distance(corners[0], corners[1]) / mesh;
    uv.insert(uv.end(), {{0, 0}, {0, height}, {width, height}, {width, 0}});
  };
  face({{{-x, 0, depth}, {-x, top, depth}, {x, top, depth}, {x, 0, depth}}});
  face({{{-x, 0, 0}, {-x, top, 0}, {-x, top, depth}, {-x, 0, depth}}});
  face({{{x, 0, depth}, {x, top, depth}, {x, top, 0}, {x, 0, 0}}});
  face({{{-x, top, depth}, {-x, top, 0}, {x, top, 0}, {x, top, depth}}});
  render::Mesh made = net.Take("GoalNet");
  made.uv = std::move(uv);
  SceneObject& object = SceneObject::Create("Net", &goal.GetTransform());
  object.Add<render::MeshFilter>(std::make_shared<render::Mesh>(std::move(made)));
  auto material = std::make_shared<render::Material>(render::Toon(), render::Queue::Transparent);
  material->name = "GoalNet";
  material->SetFloat("_OutlineWidth", 0);
  material->SetTexture("_MainTex", GoalNetPattern());
  object.Add<render::MeshRenderer>(material).castShadows = false;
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
  AddGoalNet(object, size);
  return object;
}

}  // namespace assets
