/*
 * Builds a character for the menus: the customized figure, its animator controller, its props and
 * a taunt that can report its end. Create wires these in order, since the props need the
 * customization's slots. The end behaviour is shared between the controller and the visual, which
 * is how TriggerTaunt reaches the state that is already in the animator.
 */
#include "presentation/characters/character_menu_visual.h"

#include "assets/characters/character.h"
#include "assets/characters/character_controller.h"
#include "engine/animation/animator.h"
#include "engine/animation/end_callback_behaviour.h"
#include "engine/core/scene_object.h"
#include "presentation/animation/animator_hash.h"
#include "presentation/characters/character_customization.h"

namespace presentation {

namespace {

// Copies the shared controller first, so that the end callback belongs to this character and not
// to all that use the same one.
std::shared_ptr<const animation::Controller> WithTauntEnd(
    const animation::Controller& shared, const std::shared_ptr<animation::EndCallbackBehaviour>& end) {
  auto own = std::make_shared<animation::Controller>(shared);
  // The first layer must have a state named Taunt.
  std::ranges::find(own->layers[0].states, "Taunt", &animation::State::name)->behaviours.push_back(end);
  return own;
}

}  // namespace

CharacterMenuVisual& CharacterMenuVisual::Create(const assets::Look& look, core::Transform* parent) {
  CharacterCustomization& custom = CharacterCustomization::Create(look, parent);
  const auto tauntEnd = std::make_shared<animation::EndCallbackBehaviour>();
  custom.Animator->SetController(
      WithTauntEnd(*assets::MenuController(look.LeftHanded, look.Stance), tauntEnd));
  if (look.DisableHairPhysicsInMenu) custom.DisableSpringBones();
  auto& visual = custom.GetObject().Add<CharacterMenuVisual>();
  visual._customization = &custom;
  visual._tauntEnd = tauntEnd;
  visual.InstantiateProps(look);
  return visual;
}

void CharacterMenuVisual::InstantiateProps(const assets::Look& look) {
  const auto put = [&](assets::Prop prop, core::Transform& place) {
    // The prop hangs from the slot but takes the character's world rotation, so the slot's own
    // tilt doesn't turn it.
    if (prop != assets::Prop::None)
      assets::CreateProp(prop, &place).GetTransform().SetRotation(GetTransform().Rotation());
  };
  // With the racket in both hands there is no free hand, so the left prop is left out.
  if (look.Stance != assets::MenuStance::RacketInHands)
    put(look.LeftHandProp, *_customization->BallSlotOnHand);
  put(look.RightHandProp, look.PropOnHips ? *_customization->BallSlotOnHips : *_customization->RacketParent);
}

void CharacterMenuVisual::TriggerTaunt(std::function<void()> ended) {
  // Set before the trigger, so the callback is in place when the state is left. A call without an
  // argument replaces an earlier callback with an empty one.
  _tauntEnd->SetStateExitCallback(std::move(ended));
  _customization->Animator->SetTrigger(AnimatorHash::Player::Store::Taunt);
}

}  // namespace presentation
