#include "presentation/characters/character_menu_visual.h"

#include "assets/characters/character.h"
#include "assets/characters/character_controller.h"
#include "engine/animation/animator.h"
#include "engine/core/scene_object.h"
#include "presentation/animation/animator_hash.h"
#include "presentation/characters/character_customization.h"

namespace presentation {

CharacterMenuVisual& CharacterMenuVisual::Create(const assets::Look& look, core::Transform* parent) {
  CharacterCustomization& custom = CharacterCustomization::Create(look, parent);
  custom.Animator->SetController(assets::MenuController(look.LeftHanded));
  if (look.DisableHairPhysicsInMenu) custom.DisableSpringBones();
  auto& visual = custom.GetObject().Add<CharacterMenuVisual>();
  visual._customization = &custom;
  visual.InstantiateProps(look);
  return visual;
}

void CharacterMenuVisual::InstantiateProps(const assets::Look& look) {
  const auto put = [&](assets::Prop prop, core::Transform& place) {
    if (prop != assets::Prop::None)
      assets::CreateProp(prop, &place).GetTransform().SetRotation(GetTransform().Rotation());
  };
  put(look.LeftHandProp, *_customization->BallSlotOnHand);
  put(look.RightHandProp, look.PropOnHips ? *_customization->BallSlotOnHips : *_customization->RacketParent);
}

void CharacterMenuVisual::TriggerTaunt() {
  _customization->Animator->SetTrigger(AnimatorHash::Player::Store::Taunt);
}

}  // namespace presentation
