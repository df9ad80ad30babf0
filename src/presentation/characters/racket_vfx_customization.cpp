#include "presentation/characters/racket_vfx_customization.h"

#include "assets/characters/look.h"
#include "engine/core/scene_object.h"
#include "engine/render/effects.h"

namespace presentation {

void RacketVfxCustomization::Wear(const assets::Look& look) {
  if (TrailRenderer)
    TrailRenderer->colors = core::Gradient({{0, assets::PaintNamed(look.Trail).lit}}, {{0, 0}, {1, 0.45f}});
  PlayerStrongHitName = OpponentStrongHitName = look.Splash;
  StringSfx = core::Parse<StringSfxType>(look.StringSound).value_or(StringSfxType::Common);
}

void RacketVfxCustomization::ToggleStringTrail(bool enabled) {
  if (!TrailRenderer) return;
  if (enabled && !TrailRenderer->IsEnabled()) TrailRenderer->Clear();
  TrailRenderer->SetEnabled(enabled);
}

void RacketVfxCustomization::OnCloned(const core::Copies& copies) { copies.Follow(TrailRenderer); }

}  // namespace presentation
