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

// What a racket's strings do: the trail of a stroke, the splash and the sound of a hit. The strings may
// have a picture on them.
class RacketVfxCustomization : public core::Behaviour {
 public:
  CLONEABLE(RacketVfxCustomization)

  core::Ref<render::TrailRenderer> TrailRenderer;          // none: strokes leave no trail
  std::string PlayerStrongHitName, OpponentStrongHitName;  // names of the same splash, as each player sees it
  StringSfxType StringSfx = StringSfxType::Common;

  void Wear(const assets::Look& look);

  void ToggleStringTrail(bool enabled);

  // The picture on the strings, and the shadow under it. See-through materials show from both sides.
  void SetDecalMaterial(std::shared_ptr<render::Material> material);
  void SetShadowMaterial(std::shared_ptr<render::Material> material);
  void SetVisible(bool value);  // the picture and its shadow

 protected:
  void OnCloned(const core::Copies& copies) override;

 private:
  using Renderer = core::Ref<render::MeshRenderer>;
  void Dress(Renderer& part, std::string name, float size, std::shared_ptr<render::Material> material);

  Renderer _decal, _shadow;  // created when they first get a material
  bool _isVisible = true;
};

}  // namespace presentation
