/*
 * Picks the level that counts for a card, lowers it to a display level cap where one applies, and
 * for matches converts the result back to a level relative to the card's own base level.
 */
#include "metagame/model/items/item_level.h"

#include "metagame/model/items/item_config.h"
#include "metagame/model/items/player_item_info.h"

namespace metagame {

ItemLevelResult ItemLevelHelper::GetRaw(const PlayerItemInfo& info, const ItemConfig& config,
                                        AttributeSelect select) {
  const int32_t level = select == AttributeSelect::Maxed       ? config.GetMaxLevel()
                        : select == AttributeSelect::Simulated ? info.SimulatedLevel
                                                               : info.Level;
  return {.PhysicalLevel = level, .PhysicalBaseLevel = config.MetagameInfo.BaseLevel, .ItemConfig = &config};
}

ItemLevelResult ItemLevelHelper::CapLevelByDisplayValue(const PlayerItemInfo& info, const ItemConfig& config,
                                                        std::optional<int32_t> displayLevelCap,
                                                        AttributeSelect select, int32_t baseLevel,
                                                        bool useStrictLevelCap) {
  ItemLevelResult result = GetRaw(info, config, select);
  result.UseStrictLevelCap = useStrictLevelCap;
  if (!displayLevelCap || config.IsStarterItem()) return result;
  const int32_t cap = *displayLevelCap, level = result.DisplayLevel();
  // With level 8 and cap 8, the strict form goes on and sets IsCapped, though the level stays at
  // 8.
  if (useStrictLevelCap ? level < cap : level <= cap) return result;

  result.IsCapped = true;
  result.PhysicalLevel = config.GetCappedLevel(result.PhysicalLevel, cap);
  // GetCappedLevel stops at 0 upgrades, so a card with BaseLevel 5 still displays 5 under cap 3.
  // With `baseLevel` 1 the result becomes 2 + 1, which displays 3.
  if (result.DisplayLevel() > cap) {
    result.PhysicalLevel = cap - baseLevel;
    result.PhysicalBaseLevel = baseLevel;
  }
  return result;
}

int32_t ItemLevelHelper::CapForMatch(const ItemConfig& config, int32_t level, int32_t displayLevelCap) {
  // Subtracting the card's own base makes the result fit GetPhysics: BaseLevel 5 and cap 3 give 3
  // - 5 = -2, and GetPhysics(-2) finds the stats of display level 3.
  return CapLevelByDisplayValue({.Level = level}, config, displayLevelCap, AttributeSelect::Regular, 1, false)
             .DisplayLevel() -
         config.MetagameInfo.BaseLevel;
}

}  // namespace metagame
