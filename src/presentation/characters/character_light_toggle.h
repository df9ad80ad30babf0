#pragma once

#include "engine/core/behaviour.h"

namespace render {
class Light;
}

namespace presentation {

// Characters in menus are lit from the front, those in a match by the court's sun.
class CharacterLightToggle : public core::Behaviour {
 public:
  CharacterLightToggle(render::Light& menu, render::Light& gameplay);

  void ToggleToGameplayLight();
  void ToggleToMenuLight();

 protected:
  void Awake() override { ToggleToGameplayLight(); }

 private:
  core::Ref<render::Light> _characterMenuLight, _characterGameplayLight;
};

}  // namespace presentation
