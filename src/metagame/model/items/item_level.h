#pragma once

namespace metagame {

class ItemConfig;
struct PlayerItemInfo;

// Which of a card's levels counts: the owned one, the highest, or the one that a screen tries out.
enum class AttributeSelect : int32_t { Regular, Maxed, Simulated };

// The level at which a card plays. `PhysicalLevel` counts the card's upgrades, `PhysicalBaseLevel` is the
// level of a new one. Players see the sum.
struct ItemLevelResult {
  bool IsCapped = false;  // shown to players as lowered
  int32_t PhysicalLevel = 0, PhysicalBaseLevel = 0;
  const metagame::ItemConfig* ItemConfig = nullptr;
  bool UseStrictLevelCap = false;

  int32_t DisplayLevel() const { return PhysicalLevel + PhysicalBaseLevel; }
};

struct ItemLevelHelper {
  // Returns the level without any cap.
  static ItemLevelResult GetRaw(const PlayerItemInfo& info, const ItemConfig& config, AttributeSelect select);

  // Returns the level, lowered to the cap if there is one. Caps are display levels. Starter cards are never
  // capped. With `useStrictLevelCap`, a card that just reaches the cap also counts as capped. If even the
  // card's first level exceeds the cap, the result's PhysicalBaseLevel is `baseLevel`, not the card's own.
  static ItemLevelResult CapLevelByDisplayValue(const PlayerItemInfo& info, const ItemConfig& config,
                                                std::optional<int32_t> displayLevelCap,
                                                AttributeSelect select, int32_t baseLevel,
                                                bool useStrictLevelCap);

  // Returns the level of a card in a match with a cap, which is also the one shown in the lineup. Negative if
  // the cap is below the card's first level.
  static int32_t CapForMatch(const ItemConfig& config, int32_t level, int32_t displayLevelCap);
};

}  // namespace metagame
