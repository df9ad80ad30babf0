#include "presentation/effects/court_mats.h"

#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/effects.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/render/solids.h"

namespace presentation {

// Returns the value of a closed curve through evenly spaced points, after `rounds` rounds.
static float At(const std::vector<float>& points, double rounds) {
  if (points.empty()) return 1;
  const double at = (rounds - std::floor(rounds)) * double(points.size());
  const size_t before = std::min(size_t(at), points.size() - 1);
  return core::Lerp(points[before], points[(before + 1) % points.size()],
                    core::SmoothStep(0, 1, float(at - double(before))));
}

// Adds a dark band with a row of square lamps. The mats' colour tints both.
static void AddLamps(render::Solids& solids, float from, float to) {
  constexpr float every = 0.7f, gap = 0.08f, end = assets::CourtHalfLength;
  constexpr core::Color frame{0.3f, 0.3f, 0.36f}, rim{0.8f, 0.8f, 0.8f};
  const auto quad = [&](core::Rect r, core::Color near, core::Color far) {
    solids.Quad({{{r.x, 0, r.y}, {r.x, 0, r.YMax()}, {r.XMax(), 0, r.YMax()}, {r.XMax(), 0, r.y}}},
                {near, far, far, near});
  };
  quad({from, -end, to - from, 2 * end}, frame, frame);
  const int count = int(2 * end / every);
  const float length = 2 * end / float(count);
  for (int i = 0; i < count; ++i)
    quad({from + gap, -end + length * float(i) + gap, to - from - 2 * gap, length - 2 * gap}, rim,
         core::Color::White);
}

CourtMats& CourtMats::Create(core::Transform& parent, const assets::ArenaSceneCollection& arena) {
  constexpr float inner = assets::DoublesHalfWidth + 1.1f, outer = inner + 0.5f;
  auto& mats = core::SceneObject::Create("Mats", &parent).Add<CourtMats>();
  for (size_t i = 0; i < mats._colors.size(); ++i)
    mats._colors[i] = arena.Mats[std::min(i, arena.Mats.size() - 1)];
  mats._animations = arena.MatAnimations;
  mats.TriggerAnimation(0);
  for (const size_t side : {0, 1}) {
    render::Solids solids;
    AddLamps(solids, side ? inner : -outer, side ? outer : -inner);
    // Drawn flat on the ground, like the court's lines.
    auto material = std::make_shared<render::Material>(render::Toon(), render::Queue::Background + 1);
    material->SetInt("_ZWrite", 0);
    material->SetFloat("_OutlineWidth", 0);
    auto& mat = core::SceneObject::Create("Mat", &mats.GetTransform());
    mat.Add<render::MeshFilter>(std::make_shared<render::Mesh>(solids.Take("Mat")));
    auto& renderer = mat.Add<render::MeshRenderer>(std::move(material));
    renderer.castShadows = false;
    renderer.receiveShadows = true;
    mats._sides[side] = &renderer;
  }
  return mats;
}

void CourtMats::TriggerAnimation(int32_t index) {
  const auto count = int32_t(_animations.size());
  _animation = index >= 0 && count > 0 ? index % count : -1;
  _start = core::Time::Now();
}

void CourtMats::TriggerPrevAnimation() {
  TriggerAnimation(_animation > 0 ? _animation - 1 : int32_t(_animations.size()) - 1);
}

void CourtMats::Update() {
  // The mats are hidden on tall screens, which would only show their ends.
  constexpr float narrow = 0.65f;
  const bool isShown = float(render::Screen::Width()) > narrow * float(render::Screen::Height());
  for (const auto& side : _sides) side->SetEnabled(isShown);
  if (_animation < 0 || !isShown) return;
  const assets::MatAnimation& animation = _animations[size_t(_animation)];
  const double rounds = (core::Time::Now() - _start) / std::max(animation.Seconds, 0.1f);
  const float color = At(animation.Colors, rounds), light = At(animation.Light, rounds);
  for (const size_t side : {0, 1}) {
    const float swing = core::Clamp(side == 1 && animation.InvertsOneSide ? -color : color, -1.f, 1.f);
    const core::Color shown = Lerp(_colors[0], _colors[swing > 0 ? 1 : 2], std::abs(swing));
    _sides[side]->OwnMaterial().SetColor("_Color",
                                         {shown.r * light, shown.g * light, shown.b * light, shown.a});
  }
}

}  // namespace presentation
