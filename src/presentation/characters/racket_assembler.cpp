/*
 * Creates a racket from a look and changes its appearance later without replacing the object. Wear
 * swaps the mesh and the shimmer, while shadow, opacity, layer and visibility are applied to the
 * whole tree of parts. These setters act on the parts that exist when they are called; a part
 * added afterwards isn't covered.
 */
#include "presentation/characters/racket_assembler.h"

#include "assets/characters/character.h"
#include "assets/characters/figure.h"
#include "engine/render/renderer.h"
#include "presentation/effects/lunar_new_year_gold_effect.h"

namespace presentation {

RacketAssembler& RacketAssembler::Create(const assets::Look& look, core::Transform* parent) {
  auto& racket = assets::CreateRacket(look, parent).Add<RacketAssembler>();
  racket.SetShimmering(look.FrameShimmers);
  return racket;
}

// Only the mesh on the root object changes, so children and the settings on the renderers stay.
void RacketAssembler::Wear(const assets::Look& look) {
  GetObject().Get<render::MeshFilter>()->SetSharedMesh(
      std::make_shared<render::Mesh>(assets::MakeRacket(look)));
  SetShimmering(look.FrameShimmers);
}

void RacketAssembler::SetShimmering(bool shimmering) {
  // The presence of the effect is itself the state, so repeated calls neither add a second one nor
  // remove one that isn't there.
  auto* effect = GetObject().Get<LunarNewYearGoldEffect>();
  if (shimmering && !effect) GetObject().Add<LunarNewYearGoldEffect>();
  if (!shimmering && effect) GetObject().Remove(*effect);
}

void RacketAssembler::ToggleShadow(bool enabled) {
  // Inactive parts are included, or they would come back with the old setting.
  for (auto* part : GetObject().GetAllInChildren<render::MeshRenderer>(core::Including::Inactive))
    part->castShadows = enabled;
}

void RacketAssembler::SetAlpha(float alpha) {
  for (auto* part : GetObject().GetAllInChildren<render::MeshRenderer>(core::Including::Inactive)) {
    render::Material& material = part->OwnMaterial();
    // Keeps the part's tint and changes only its opacity; a material without a colour counts as
    // white.
    const core::Color color = material.Has("_Color") ? material.GetColor("_Color") : core::Color::White;
    material.SetColor("_Color", color.WithAlpha(alpha));
    // Anything below 1 has to be drawn in the transparent queue; 1 moves the part back to the
    // solid one.
    material.renderQueue = alpha < 1 ? render::Queue::Transparent : render::Queue::Solid;
  }
}

void RacketAssembler::SetLayer(int layer) {
  for (core::SceneObject* part : GetObject().Tree()) part->layer = layer;
}

// Switches the renderers and not the objects, so an object's own active state is kept.
void RacketAssembler::SetVisible(bool value) {
  for (auto* part : GetObject().GetAllInChildren<render::MeshRenderer>(core::Including::Inactive))
    part->SetEnabled(value);
}

}  // namespace presentation
