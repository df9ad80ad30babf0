#include "presentation/effects/score_visual.h"

#include "assets/characters/look.h"
#include "engine/core/routine.h"
#include "engine/core/scene_object.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"
#include "engine/render/text.h"

namespace presentation {

using core::Color;
using core::SceneObject;
using core::Vector3;

namespace {

constexpr Vector3 kPlace{-0.35f, 4.05f, 20.5f};  // over the far wall
constexpr float kWidth = 4.3f, kHeight = 1.8f;

std::shared_ptr<render::Mesh> BoardMesh() {
  render::Solids solids;
  const auto edge = render::Paint::Hex("4F78C8", "2C55AE", "081A45");
  const auto face = render::Paint::Hex("0B1E4A", "081636", "04112F");
  solids.Box({0, 0, 0.1f}, {kWidth + 0.16f, kHeight + 0.16f, 0.2f}, edge);
  solids.Box({0, 0, -0.02f}, {kWidth, kHeight, 0.1f}, face);
  solids.Box({-0.05f, 0, -0.08f}, {0.035f, kHeight * 0.7f, 0.02f}, edge);
  for (const float x : {-1.25f, 1.25f}) solids.Box({x, -kHeight / 2 - 0.5f, 0.15f}, {0.16f, 1, 0.15f}, face);
  return std::make_shared<render::Mesh>(solids.Take("Scoreboard"));
}

}  // namespace

ScoreVisual& ScoreVisual::Create(core::Transform& arena) {
  SceneObject& object = SceneObject::Create("Scoreboard", &arena);
  object.GetTransform().SetLocalPosition(kPlace);
  static const auto mesh = BoardMesh();
  object.Add<render::MeshFilter>(mesh);
  object.Add<render::MeshRenderer>(std::make_shared<render::Material>()).castShadows = false;

  auto& board = object.Add<ScoreVisual>();
  board._homeScore = board.CreateDisplay({-1.55f, 0, -0.12f}, 1.4f, {0.36f, 0.78f, 1});
  board._opponentScore = board.CreateDisplay({-0.6f, 0, -0.12f}, 1.4f, {1, 0.6f, 0.24f});
  board._ballSpeed = board.CreateDisplay({1.02f, 0.22f, -0.12f}, 1.05f, {1, 0.88f, 0.29f});
  board._unit = board.CreateDisplay({1.02f, -0.5f, -0.12f}, 0.4f, {0.56f, 0.7f, 0.95f});
  board._homeScore->text = board._opponentScore->text = "0";
  return board;
}

ScoreVisual::Display ScoreVisual::CreateDisplay(Vector3 place, float size, Color color) {
  auto& text = SceneObject::Create("Display", &GetTransform()).Add<render::TextRenderer>();
  text.GetTransform().SetLocalPosition(place);
  text.size = size;
  text.color = color;
  return &text;
}

void ScoreVisual::Show(const Display& display, int32_t number) { display->text = std::to_string(number); }

void ScoreVisual::SetBallSpeed(float kilometresPerHour, float delay, float duration) {
  StartRoutine(core::CallAfter(delay, [this, speed = core::TruncToInt32(kilometresPerHour)] {
    Show(_ballSpeed, speed);
    _unit->text = "KM/H";
  }));
  if (duration > 0) StartRoutine(core::CallAfter(duration, [this] { ResetBallSpeed(); }));
}

void ScoreVisual::ResetBallSpeed() {
  _ballSpeed->text.clear();
  _unit->text.clear();
}

void ScoreVisual::ResetDisplays() {
  ResetBallSpeed();
  _homeScore->text.clear();
  _opponentScore->text.clear();
}

}  // namespace presentation
