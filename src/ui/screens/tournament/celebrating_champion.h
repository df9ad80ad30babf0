#pragma once

#include "ui/theme/widgets.h"

namespace animation {
class Animator;
}
namespace assets {
struct Look;
}
namespace presentation {
class CharacterCustomization;
}

namespace ui {

class CharacterPicture;

// A champion who celebrates what they have won. The feet are at its centre.
class CelebratingChampion : public core::Behaviour {
 public:
  static constexpr float Meter = 490;  // in layout units

  // The champion holds a cup in front of them, lifts it, and keeps holding it up.
  static CelebratingChampion& CreateWithCup(theme::Parent parent, const assets::Look& look);
  // The champion stands there until Cheer() is called. Then a crown appears over them, and they leap for joy.
  static CelebratingChampion& CreateForCrown(theme::Parent parent, const assets::Look& look);

  void Hold();  // skips to the lifted cup
  void Cheer();
  void SetShade(core::Color color);  // of the shadow below the champion

 private:
  static CelebratingChampion& Create(theme::Parent parent, presentation::CharacterCustomization& figure);

  core::Ref<animation::Animator> _animator;
  core::Ref<CharacterPicture> _picture;
  core::Ref<core::Transform> _crown;
};

}  // namespace ui
