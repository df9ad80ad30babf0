/*
 * Looks up how a barrel is shown, by type id or by the kind of reward in it. Rewards are first
 * turned into an id, so both ways end in the same table.
 */
#include "modes/pop_a_barrel/barrel_types.h"

#include "metagame/model/minigames/minigame_progression.h"

namespace modes {

// The first entry also stands in for ids that aren't found, so coins must stay first.
constexpr BarrelType kBarrelTypes[] = {
    {"coins_barrel", "coins", "gold"},        {"gems_barrel", "gems", "green"},
    {"bags_barrel", "silver_bag", "silver"},  {"strings_barrel", "strings", "sky"},
    {"characters_barrel", "crown", "orange"}, {"skins_barrel", "shirt", "pink"},
    {"items_barrel", "card", "violet"},       {"energy_drinks_barrel", "energy_drink", "red"},
    {"double_sps_barrel", "star", "lemon"}};

// The result refers to the static table, so callers may keep its address.
const BarrelType& BarrelTypeOf(std::string_view id) {
  const auto* const type = std::ranges::find(kBarrelTypes, id, &BarrelType::Id);
  return type == std::end(kBarrelTypes) ? kBarrelTypes[0] : *type;
}

const BarrelType& BarrelTypeOf(metagame::RewardKind kind) {
  using enum metagame::RewardKind;
  // The ids must match the table letter for letter, or the reward is shown as coins. The three
  // item rarities share one look.
  switch (kind) {
    case Gems: return BarrelTypeOf("gems_barrel");
    case Chest: return BarrelTypeOf("bags_barrel");
    case Strings: return BarrelTypeOf("strings_barrel");
    case Characters: return BarrelTypeOf("characters_barrel");
    case Skins: return BarrelTypeOf("skins_barrel");
    case ItemCommon:
    case ItemRare:
    case ItemEpic: return BarrelTypeOf("items_barrel");
    case EnergyDrinks: return BarrelTypeOf("energy_drinks_barrel");
    case DoubleSPs: return BarrelTypeOf("double_sps_barrel");
    default: return BarrelTypeOf("coins_barrel");
  }
}

}  // namespace modes
