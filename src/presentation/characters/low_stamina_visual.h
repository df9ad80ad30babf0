#pragma once

#include "engine/core/behaviour.h"

namespace presentation {

// Shows drops of sweat: the less stamina a player has left, the more.
class LowStaminaVisual : public core::Behaviour {
 public:
  void ShowLowStaminaEffect(float currentValue, float maxValue);
  void HideLowStaminaEffect();
};

}  // namespace presentation
