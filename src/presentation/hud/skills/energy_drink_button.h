#pragma once

namespace presentation {

// The button of the energy drink, as the match's systems steer it.
class IGameplayEnergyDrinkButtonViewController {
 public:
  virtual ~IGameplayEnergyDrinkButtonViewController() = default;
  virtual void UpdateEnergyDrinkState(float cooldownSeconds, int32_t currentAmount) = 0;
  virtual void DisplayEnergyDrink() = 0;
  virtual void HideEnergyDrink() = 0;
};

}  // namespace presentation
