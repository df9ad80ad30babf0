#pragma once

#include "engine/core/behaviour.h"

namespace assets {
struct Look;
}

namespace presentation {

class CharacterCustomization;

// A character in the menus: it stands, waves when asked to, and its hair hangs still.
class CharacterMenuVisual : public core::Behaviour {
 public:
  static CharacterMenuVisual& Create(const assets::Look& look, core::Transform* parent = nullptr);

  CharacterCustomization& Customization() const { return *_customization; }
  void TriggerTaunt();

 private:
  core::Ref<CharacterCustomization> _customization;
};

}  // namespace presentation
