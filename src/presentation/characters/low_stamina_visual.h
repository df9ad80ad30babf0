#pragma once

#include "engine/core/behaviour.h"

namespace presentation {

// Drops of sweat, the more the less stamina a player has left.
class LowStaminaVisual : public core::Behaviour {
 public:
  void ShowLowStaminaEffect(float currentValue, float maxValue);
  void HideLowStaminaEffect();
};

}  // namespace presentation
