/*
 * Keeps the side of the energy drink button in the preferences as the name of the enum value, so a
 * renamed value no longer matches a stored choice.
 */
#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/preferences.h"

namespace presentation {

ENUM(GameplayBoosterButtonPlacement, int32_t, Right, Left)

// The hand with which the player wants to reach for energy drinks.
struct GameplayBoosterPreferences {
  static constexpr std::string_view Key = "gameplay:energy-drink:button-placement";

  // Reading can also write: a missing or unknown text is replaced by Right, which is saved at
  // once.
  static GameplayBoosterButtonPlacement EnergyDrinkButtonPlacement() {
    const auto chosen =
        TableOf(GameplayBoosterButtonPlacement()).ParseIgnoringCase(core::Preferences::GetText(Key));
    if (chosen) return GameplayBoosterButtonPlacement(*chosen);
    SetEnergyDrinkButtonPlacement(GameplayBoosterButtonPlacement::Right);
    return GameplayBoosterButtonPlacement::Right;
  }
  static void SetEnergyDrinkButtonPlacement(GameplayBoosterButtonPlacement placement) {
    core::Preferences::SetText(Key, core::Name(placement));
    core::Preferences::Save();
  }
};

}  // namespace presentation
