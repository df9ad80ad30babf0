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

// A champion with the cup that he has won: he holds it before him, lifts it, and goes on holding it up.
class CupChampion : public core::Behaviour {
 public:
  static constexpr float Meter = 490;                                          // in layout units
  static CupChampion& Create(theme::Parent parent, const assets::Look& look);  // his feet are at its middle

  void Hold();                       // he has lifted it
  void SetShade(core::Color color);  // below him

 private:
  core::Ref<animation::Animator> _animator;
  core::Ref<CharacterPicture> _picture;
};

}  // namespace ui
