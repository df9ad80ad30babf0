#pragma once

#include "ui/theme/widgets.h"

namespace animation {
class Animator;
}
namespace assets {
struct Look;
}

namespace ui {

class CharacterPicture;

// A champion with the cup that they have won: they hold it in front of them, lift it, and keep holding it up.
class CupChampion : public core::Behaviour {
 public:
  static constexpr float Meter = 490;                                          // in layout units
  static CupChampion& Create(theme::Parent parent, const assets::Look& look);  // the feet are at its centre

  void Hold();                       // skips to the lifted cup
  void SetShade(core::Color color);  // of the shadow below the champion

 private:
  core::Ref<animation::Animator> _animator;
  core::Ref<CharacterPicture> _picture;
};

}  // namespace ui
