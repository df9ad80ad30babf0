#pragma once

#include "engine/core/behaviour.h"
#include "presentation/characters/string_sfx_type.h"

namespace assets {
struct Look;
}
namespace render {
class Material;
class MeshRenderer;
class TrailRenderer;
}  // namespace render

namespace presentation {

// What a racket's strings do: the trail of a stroke, the splash and the sound of a hit. A picture may lie on them.
class RacketVfxCustomization : public core::Behaviour {
 public:
  CLONEABLE(RacketVfxCustomization)

  core::Ref<render::TrailRenderer> TrailRenderer;          // none: strokes leave no trail
  std::string PlayerStrongHitName, OpponentStrongHitName;  // the same splash as two sides see it
  StringSfxType StringSfx = StringSfxType::Common;

  void Wear(const assets::Look& look);

  void ToggleStringTrail(bool enabled);

  // What lies on the strings, and the shadow under it. See-through materials show from both sides.
  void SetDecalMaterial(std::shared_ptr<render::Material> material);
  void SetShadowMaterial(std::shared_ptr<render::Material> material);
  void SetVisible(bool value);  // both

 protected:
  void OnCloned(const core::Copies& copies) override;

 private:
  using Renderer = core::Ref<render::MeshRenderer>;
  void Dress(Renderer& part, std::string name, float size, std::shared_ptr<render::Material> material);

  Renderer _decal, _shadow;  // made when they are first dressed
  bool _isVisible = true;
};

}  // namespace presentation
