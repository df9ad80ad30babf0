#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/color.h"

namespace render {
class Light;
}

namespace presentation {

// Fits an arena's light to the chosen graphics quality: soft shadows, hard ones, none.
class ColorCorrector : public core::Behaviour {
 public:
  static ColorCorrector& Create(core::SceneObject& arena, render::Light& sun, const core::Color& shadows);

 protected:
  void OnEnable() override;
  void OnDisable() override { _changes = {}; }

 private:
  void ApplyQuality();

  core::Connection _changes;
  core::Ref<render::Light> _directionalLight;
};

}  // namespace presentation
