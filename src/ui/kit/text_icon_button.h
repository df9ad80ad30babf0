#pragma once

#include "ui/kit/animated_button.h"

namespace ui {

// Grey while it is switched off, with words that can still be read.
class TextIconButton : public AnimatedButton {
 public:
  CLONEABLE(TextIconButton)
  core::Color textElementsEnabledColor = core::Color::White, textElementsDisabledColor{1, 1, 1, 0.8f};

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
