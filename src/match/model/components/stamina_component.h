/*
 * Tracks stamina against its maximum, with Consume updating the current, the drink's and the
 * consumed value together.
 */
#pragma once

namespace match {

struct StaminaComponent {
  float MaxValue = 0;
  float RallyValue = 0;  // at the start of the rally
  float CurrentValue = 0;
  float EnergyDrinkVisualStamina = 0;
  int32_t FreezeUntil = 0;  // tick
  float ConsumedValue = 0;

  // A maximum of 0 counts as full, which avoids a division by zero.
  float GetCurrentRatio() const { return MaxValue == 0 ? 1 : CurrentValue / MaxValue; }
  void Consume(float cost) {
    // Not clamped, unlike the drink's value: 1 minus a cost of 3 leaves -2.
    CurrentValue -= cost;
    EnergyDrinkVisualStamina = std::max(EnergyDrinkVisualStamina - cost, 0.f);
    ConsumedValue += cost;
  }
};

}  // namespace match
