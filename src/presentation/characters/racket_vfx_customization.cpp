/*
 * Dresses a racket's strings: the trail, the names of splash and sound, and a picture with a
 * shadow beneath it. Wear copies the first three from a look, whereas the picture and its shadow
 * arrive as materials and go through Dress, which creates a part the first time and later only
 * changes its material. Visibility is remembered, because it may be set before the parts exist.
 */
#include "presentation/characters/racket_vfx_customization.h"

#include "assets/characters/look.h"
#include "engine/core/scene_object.h"
#include "engine/render/effects.h"
#include "engine/render/mesh.h"

namespace presentation {

namespace {

// Returns an oval that fills the middle of the racket's strings.
std::shared_ptr<render::Mesh> Oval() {
  constexpr core::Vector2 halfAxes{0.12f, 0.15f};  // metres
  constexpr uint32_t corners = 24;
  auto mesh = std::make_shared<render::Mesh>("Oval");
  for (uint32_t i = 0; i < corners; ++i) {
    // Walks round from the top: corner 0 is at (0, 0.15), corner 6 at (0.12, 0).
    const float angle = float(i) / corners * 2 * core::kPi, x = std::sin(angle), y = std::cos(angle);
    mesh->vertices.push_back({x * halfAxes.x, y * halfAxes.y, 0});
    // Maps -1 to 1 onto 0 to 1, so the oval shows the largest ellipse that fits the texture.
    mesh->uv.push_back({(x + 1) / 2, (y + 1) / 2});
    // A fan around corner 0, which starts once there are three corners: 24 corners give 22
    // triangles.
    if (i >= 2) mesh->Triangles().insert(mesh->Triangles().end(), {0, i - 1, i});
  }
  mesh->normals.assign(corners, core::Vector3::Back);
  mesh->RecalculateBounds();
  return mesh;
}

}  // namespace

void RacketVfxCustomization::Wear(const assets::Look& look) {
  // The trail takes its colour from the look's paint and goes from invisible to 45% opacity along
  // the gradient.
  if (TrailRenderer)
    TrailRenderer->colors = core::Gradient({{0, assets::PaintNamed(look.Trail).lit}}, {{0, 0}, {1, 0.45f}});
  PlayerStrongHitName = OpponentStrongHitName = look.Splash;
  // A sound name that can't be parsed falls back to the common sound.
  StringSfx = core::Parse<StringSfxType>(look.StringSound).value_or(StringSfxType::Common);
}

void RacketVfxCustomization::ToggleStringTrail(bool enabled) {
  if (!TrailRenderer) return;
  // Drops the points of the previous stroke, which would otherwise be joined to the new one. A
  // trail that is already running isn't cleared.
  if (enabled && !TrailRenderer->IsEnabled()) TrailRenderer->Clear();
  TrailRenderer->SetEnabled(enabled);
}

void RacketVfxCustomization::SetShadowMaterial(std::shared_ptr<render::Material> material) {
  // 8% larger than the picture, so that a rim shows around it.
  Dress(_shadow, "StringShadow", 1.08f, std::move(material));
}
void RacketVfxCustomization::SetDecalMaterial(std::shared_ptr<render::Material> material) {
  Dress(_decal, "StringDecal", 1, std::move(material));
  // Puts the picture over the shadow in the same plane. It must follow Dress, which creates the
  // part.
  _decal->sortingOrder = 1;
}

void RacketVfxCustomization::Dress(Renderer& part, std::string name, float size,
                                   std::shared_ptr<render::Material> material) {
  // Built once and shared by the strings of all rackets.
  static const auto oval = Oval();
  if (!part) {
    core::SceneObject& object = core::SceneObject::Create(std::move(name), &GetTransform());
    object.GetTransform().SetLocalScale(core::Vector3::One * size);
    // Copied only at creation; a later change of the racket's layer doesn't pass through here.
    object.layer = GetObject().layer;
    // Honours a SetVisible call made before the part existed.
    object.SetActive(_isVisible);
    object.Add<render::MeshFilter>(oval);
    part = &object.Add<render::MeshRenderer>();
    part->castShadows = false;
  }
  part->SetSharedMaterial(std::move(material));
}

void RacketVfxCustomization::SetVisible(bool value) {
  _isVisible = value;
  for (const Renderer& part : {_decal, _shadow})
    if (part) part->GetObject().SetActive(value);
}

// Points the clone's references at its own copied parts; otherwise it would go on changing those
// of the original.
void RacketVfxCustomization::OnCloned(const core::Copies& copies) {
  copies.Follow(TrailRenderer);
  copies.Follow(_decal);
  copies.Follow(_shadow);
}

}  // namespace presentation
