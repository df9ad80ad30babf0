#pragma once

#include "metagame/model/items/metagame_item_info.h"

namespace metagame {

class ItemConfigCollection;
class MetagameBagsConfig;
struct PackReward;

// The contents of several rewards together, including what players can expect in their bags.
struct RewardsSummary {
  int32_t TotalStrings = 0;
  std::map<ItemRarity, int32_t> TotalPerRarity;  // has an entry for every rarity
  int32_t TotalHardCurrency = 0, TotalSoftCurrency = 0, TotalTickets = 0, TotalWildcards = 0, TotalSkins = 0;

  // Throws for unknown items and bags.
  RewardsSummary(std::span<const PackReward> rewards, const ItemConfigCollection& items,
                 const MetagameBagsConfig& bags);
};

}  // namespace metagame
