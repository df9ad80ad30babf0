#pragma once

#include "engine/core/behaviour.h"

namespace foundation {

// Keeps the lower edge of its rectangle above the on-screen keyboard.
class KeyboardArea : public core::Behaviour {
 public:
  CLONEABLE(KeyboardArea)
  float staticBottomOffset = 0;  // the smallest offset, in layout units

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void Update() override;

 private:
  void Fit();
  float _lastKeyboardHeight = 0;  // pixels
};

}  // namespace foundation
