#pragma once

#include "metagame/model/items/metagame_item_info.h"

namespace metagame {

class ItemConfigCollection;
class MetagameBagsConfig;
struct PackReward;

// What several rewards hold together, with what somebody may expect of their bags.
struct RewardsSummary {
  int32_t TotalStrings = 0;
  std::map<ItemRarity, int32_t> TotalPerRarity;  // every rarity
  int32_t TotalHardCurrency = 0, TotalSoftCurrency = 0, TotalTickets = 0, TotalWildcards = 0, TotalSkins = 0;

  // Unknown items and bags are errors.
  RewardsSummary(std::span<const PackReward> rewards, const ItemConfigCollection& items,
                 const MetagameBagsConfig& bags);
};

}  // namespace metagame
