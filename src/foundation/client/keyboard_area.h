#pragma once

#include "engine/core/behaviour.h"

namespace foundation {

// Keeps the lower edge of its rectangle above the keyboard on the screen.
class KeyboardArea : public core::Behaviour {
 public:
  CLONEABLE(KeyboardArea)
  float staticBottomOffset = 0;  // at least that, in layout units

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  void Fit();
  float _lastKeyboardHeight = 0;  // pixels
};

}  // namespace foundation
