#pragma once

#include "engine/core/behaviour.h"
#include "metagame/model/items/item_attribute_helper.h"

namespace presentation {

struct DeckStat {
  std::string_view Icon, NameKey;
};
// In the order of a lineup's values.
extern const std::array<DeckStat, 6> DeckStats;

// What both players' lineups are worth, side by side: an arrow points to the better one.
class StatsCompareView : public core::Behaviour {
 public:
  static constexpr float Width = 956;
  using Values = metagame::ItemAttributeHelper::Values;

  static StatsCompareView& Create(core::Transform& parent, const Values& player, const Values& opponent);
};

}  // namespace presentation
