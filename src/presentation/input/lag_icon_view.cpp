/*
 * Builds the lag icon from a dot and arcs, and animates how many of them are lit. The factory
 * hands out the object switched off; enabling it restarts the clock and lets the symbol pop up,
 * and Update then turns the time into a fill ratio and the ratio into a colour for each part. The
 * pop scales the inner symbol and SetScale the outer object, so neither overwrites the other.
 */
#include "presentation/input/lag_icon_view.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/core/tween.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "presentation/effects/ground_shapes.h"
#include "presentation/effects/scene_behaviours.h"
#include "presentation/gameplay_assets_factory.h"

namespace presentation {

using core::Color;
using core::Vector2;

namespace {

constexpr Color kLit{1, 0.62f, 0.2f}, kDark{0.55f, 0.6f, 0.72f, 0.6f}, kShade{0.016f, 0.067f, 0.184f, 0.75f};
constexpr float kFoot = -1.5f;

// Part 0 is a line so short that its width makes it a dot. The others are arcs of 11 points around
// that dot, with radii 0.95, 1.9 and 2.85, so the outermost one peaks at -1.5 + 2.85 = 1.35.
std::shared_ptr<render::Mesh> Wave(size_t part, float width, Color color) {
  std::vector<Vector2> points;
  if (part == 0) {
    points = {{-0.01f, kFoot}, {0.01f, kFoot}};
  } else {
    constexpr int steps = 10;
    const float radius = 0.95f * float(part);
    for (int i = 0; i <= steps; ++i) {
      const float angle = core::Lerp(-0.75f, 0.75f, float(i) / steps);
      points.push_back({radius * std::sin(angle), kFoot + radius * std::cos(angle)});
    }
  }
  return ground::Line(points, part == 0 ? width * 1.4f : width, color);
}

// Returns the share of waves that are lit. All are lit for a moment, then they fade out, and half of them
// return and fade several times.
float FillAt(float time) {
  constexpr float pause = 0.5f, step = 0.6f;
  constexpr int steps = 8;
  // One round lasts 0.5 + 8 * 0.6 = 5.3 seconds. At 1.4 the place is 1.5, thus index 1, which runs
  // from 0.5 to 0 and gives 0.25. Index 0 alone starts from 1, to continue from the pause without
  // a jump.
  time = std::fmod(time, pause + step * steps);
  if (time < pause) return 1;
  const float place = (time - pause) / step;
  const int index = core::TruncToInt32(place);
  const float from = index == 0 ? 1 : index % 2 == 1 ? 0.5f : 0, to = index % 2 == 0 ? 0.5f : 0;
  return core::Lerp(from, to, place - float(index));
}

}  // namespace

LagIconView& GameplayAssetsFactory::CreateLagIconView() const {
  core::SceneObject& object = core::SceneObject::Create("LagIconView");
  object.Add<Billboard>();
  auto& view = object.Add<LagIconView>();
  object.SetActive(false);
  return view;
}

void LagIconView::Awake() {
  _symbol = &core::SceneObject::Create("Symbol", &GetTransform()).GetTransform();
  // Ground shapes lie flat, so the symbol is turned to stand upright.
  _symbol->SetLocalRotation(core::Quaternion::Euler(-90, 0, 0));
  for (size_t i = 0; i < Parts; ++i) {
    ground::AddShape("Shade", *_symbol, Wave(i, 0.75f, kShade), 20);
    _waves[i] = &ground::AddShape("Wave", *_symbol, Wave(i, 0.42f, Color::White), 21);
  }
}

void LagIconView::OnEnable() {
  constexpr float seconds = 0.6f;
  _time = 0;
  core::Tween::KillAll(*this);
  core::Tween::Run(*this, seconds, [this](float t) { _symbol->SetLocalScale(core::Vector3::One * t); });
}

void LagIconView::Update() { SetFill(FillAt(_time += core::Time::Delta())); }

void LagIconView::SetScale(float scale) { GetTransform().SetLocalScale(core::Vector3::One * scale); }

void LagIconView::SetFill(float ratio) {
  // A ratio of 0.625 gives 2.5, 1.5, 0.5 and -0.5: two parts lit, the third halfway, the last
  // dark. This relies on Lerp to stop at the end colours.
  for (size_t i = 0; i < Parts; ++i)
    _waves[i]->OwnMaterial().SetColor("_Color", Lerp(kDark, kLit, ratio * Parts - float(i)));
}

}  // namespace presentation
