#pragma once

#include "engine/core/behaviour.h"
#include "presentation/characters/string_sfx_type.h"

namespace assets {
struct Look;
}
namespace render {
class TrailRenderer;
}

namespace presentation {

// What a racket's strings do: the trail of a stroke, the splash and the sound of a hit.
class RacketVfxCustomization : public core::Behaviour {
 public:
  CLONEABLE(RacketVfxCustomization)

  core::Ref<render::TrailRenderer> TrailRenderer;          // none: strokes leave no trail
  std::string PlayerStrongHitName, OpponentStrongHitName;  // the same splash as two sides see it
  StringSfxType StringSfx = StringSfxType::Common;

  void Wear(const assets::Look& look);

  void ToggleStringTrail(bool enabled);

 protected:
  void OnCloned(const core::Copies& copies) override;
};

}  // namespace presentation
