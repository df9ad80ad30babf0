#pragma once

#include "ui/kit/animated_button.h"

namespace ui {

// A button that turns grey while disabled. Its text stays legible.
class TextIconButton : public AnimatedButton {
 public:
  CLONEABLE(TextIconButton)
  core::Color textElementsEnabledColor = core::Color::White, textElementsDisabledColor{1, 1, 1, 0.8f};

  void UpdateStyle();  // call after changing the colours

 protected:
  void InteractableChanged() override {
    _isOn = !_isOn;
    UpdateStyle();
  }

 private:
  bool _isOn = true;  // the button's own state, whatever its parents' is
};

}  // namespace ui
