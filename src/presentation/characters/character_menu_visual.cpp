#include "presentation/characters/character_menu_visual.h"

#include "assets/characters/character_controller.h"
#include "assets/characters/look.h"
#include "engine/animation/animator.h"
#include "engine/core/scene_object.h"
#include "presentation/animation/animator_hash.h"
#include "presentation/characters/character_customization.h"

namespace presentation {

CharacterMenuVisual& CharacterMenuVisual::Create(const assets::Look& look, core::Transform* parent) {
  CharacterCustomization& custom = CharacterCustomization::Create(look, parent);
  custom.Animator->SetController(assets::MenuController(look.LeftHanded));
  custom.DisableSpringBones();
  auto& visual = custom.GetObject().Add<CharacterMenuVisual>();
  visual._customization = &custom;
  return visual;
}

void CharacterMenuVisual::TriggerTaunt() {
  _customization->Animator->SetTrigger(AnimatorHash::Player::Store::Taunt);
}

}  // namespace presentation
