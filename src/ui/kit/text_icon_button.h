#pragma once

#include "ui/kit/animated_button.h"

namespace ui {

// Its words, its icon and its body fade while it is switched off.
class TextIconButton : public AnimatedButton {
 public:
  CLONEABLE(TextIconButton)
  core::Color textElementsEnabledColor = core::Color::White, textElementsDisabledColor{0.5f, 0.5f, 0.5f, 1};
  core::Color bodyDisabledColor{0.72f, 0.72f, 0.72f, 1};

  void UpdateStyle();  // after these have changed

 protected:
  void InteractableChanged() override {
    _isOn = !_isOn;
    UpdateStyle();
  }

 private:
  bool _isOn = true;  // its own switch, whatever is around it
};

}  // namespace ui
