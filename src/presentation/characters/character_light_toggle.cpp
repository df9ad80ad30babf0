/*
 * Switches a character between two lights. Each toggle disables the other light before enabling
 * its own, and Awake picks the gameplay light until a menu asks for its own.
 */
#include "presentation/characters/character_light_toggle.h"

#include "engine/render/light.h"

namespace presentation {

CharacterLightToggle::CharacterLightToggle(render::Light& menu, render::Light& gameplay)
    : _characterMenuLight(&menu), _characterGameplayLight(&gameplay) {}

void CharacterLightToggle::ToggleToGameplayLight() {
  _characterMenuLight->SetEnabled(false);
  _characterGameplayLight->SetEnabled(true);
}

void CharacterLightToggle::ToggleToMenuLight() {
  _characterGameplayLight->SetEnabled(false);
  _characterMenuLight->SetEnabled(true);
}

}  // namespace presentation
