#include "presentation/characters/racket_vfx_customization.h"

#include "engine/core/scene_object.h"
#include "engine/render/effects.h"

namespace presentation {

void RacketVfxCustomization::ToggleStringTrail(bool enabled) {
  if (!TrailRenderer) return;
  if (enabled && !TrailRenderer->IsEnabled()) TrailRenderer->Clear();
  TrailRenderer->SetEnabled(enabled);
}

void RacketVfxCustomization::OnCloned(const core::Copies& copies) { copies.Follow(TrailRenderer); }

}  // namespace presentation
