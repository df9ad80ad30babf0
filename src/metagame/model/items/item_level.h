#pragma once

namespace metagame {

class ItemConfig;
struct PlayerItemInfo;

// Which of a card's levels counts: the owned one, the highest, or the one that a screen tries out.
enum class AttributeSelect : int32_t { Regular, Maxed, Simulated };

// The level at which a card plays.
struct ItemLevelResult {
  bool IsCapped = false;  // players see it lowered
  int32_t PhysicalLevel = 0, PhysicalBaseLevel = 0;
  const metagame::ItemConfig* ItemConfig = nullptr;
  bool UseStrictLevelCap = false;

  int32_t DisplayLevel() const { return PhysicalLevel + PhysicalBaseLevel; }
};

struct ItemLevelHelper {
  static ItemLevelResult GetRaw(const PlayerItemInfo& info, const ItemConfig& config, AttributeSelect select);

  // Caps are levels as players see them; starter cards have none. A strict one also marks cards that just
  // reach it. A card whose own base level exceeds the cap counts from the given one.
  static ItemLevelResult CapLevelByDisplayValue(const PlayerItemInfo& info, const ItemConfig& config,
                                                std::optional<int32_t> displayLevelCap,
                                                AttributeSelect select, int32_t baseLevel,
                                                bool useStrictLevelCap);

  // The level at which a match plays it, which players see in their lineup. It may lie below the card's first one.
  static int32_t CapForMatch(const ItemConfig& config, int32_t level, int32_t displayLevelCap);
};

}  // namespace metagame
