#include "presentation/effects/court_mats.h"

#include "assets/procedural/court.h"
#include "engine/core/scene_object.h"
#include "engine/core/time.h"
#include "engine/render/effects.h"
#include "engine/render/material.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"

namespace presentation {

CourtMats& CourtMats::Create(core::Transform& arena, std::vector<core::Color> colors) {
  constexpr float inner = assets::DoublesHalfWidth + 1.1f, outer = inner + 0.5f;
  auto& mats = core::SceneObject::Create("Mats", &arena).Add<CourtMats>();
  mats._colors = std::move(colors);
  for (const size_t side : {0, 1}) {
    const float from = side ? inner : -outer, to = side ? outer : -inner, end = assets::CourtHalfLength;
    render::Solids solids;
    solids.Quad({{{from, 0, -end}, {from, 0, end}, {to, 0, end}, {to, 0, -end}}}, core::Color::White);
    // Painted on the ground, as its lines are.
    auto material = std::make_shared<render::Material>(render::Toon(), render::Queue::Background + 1);
    material->SetInt("_ZWrite", 0);
    material->SetFloat("_OutlineWidth", 0);
    auto& mat = core::SceneObject::Create("Mat", &mats.GetTransform());
    mat.Add<render::MeshFilter>(std::make_shared<render::Mesh>(solids.Take("Mat")));
    auto& renderer = mat.Add<render::MeshRenderer>(material);
    renderer.castShadows = false;
    renderer.receiveShadows = true;
    mats._materials[side] = std::move(material);
  }
  return mats;
}

void CourtMats::Update() {
  constexpr double swing = 4;  // seconds
  const double swings = core::Time::Now() / swing;
  const float share = std::sin(float(swings - std::floor(swings)) * core::kPi);
  for (const size_t side : {0, 1}) {
    const core::Color& target = _colors[1 + (size_t(swings) + side) % (_colors.size() - 1)];
    _materials[side]->SetColor("_Color", Lerp(_colors[0], target, share));
  }
}

}  // namespace presentation
