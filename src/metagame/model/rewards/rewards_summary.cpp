/*
 * Adds up what a list of pack rewards holds, in one pass by the constructor. Bags are not opened:
 * each contributes its summary for the reward's tour, multiplied by the number of bags. Items,
 * tickets, wildcards, currencies and skins are then added to the same totals.
 */
#include "metagame/model/rewards/rewards_summary.h"

#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "metagame/model/rewards/metagame_bags_config.h"
#include "metagame/model/rewards/pack_reward.h"

namespace metagame {

RewardsSummary::RewardsSummary(std::span<const PackReward> rewards, const ItemConfigCollection& items,
                               const MetagameBagsConfig& bags) {
  // Zero entries come first so that a rarity without cards still appears in the map.
  for (const core::EnumMember& rarity : core::Members<ItemRarity>())
    TotalPerRarity[static_cast<ItemRarity>(rarity.value)] = 0;
  for (const PackReward& reward : rewards) {
    for (const auto& [subType, count] : reward.Chests) {
      const MatchBagConfig* config = bags.GetMatchBagConfigWithType(subType);
      if (!config) throw core::OutOfRange("there is no match bag " + subType);
      const BagSummary bag = config->GetSummary(reward.ChestsTourId());
      // Three bags whose summary has 4 cards of a rarity add 12 to it.
      for (const auto& [rarity, cards] : bag.TotalPerRarity) TotalPerRarity[rarity] += count * cards;
      TotalStrings += count * bag.TotalStrings;
      for (const BagItemPrize& ticket : bag.Tickets) TotalTickets += count * ticket.Quantity;
    }
    for (const auto& [id, amount] : reward.Items) {
      // The key may be the name of a rarity instead of an item's id. This must be settled before
      // the item lookup, which throws for ids that are no items.
      if (const ItemRarity rarity = MetagameItemRarityExtensions::GetRarity(id);
          rarity != ItemRarity::UNKNOWN) {
        TotalPerRarity[rarity] += amount;  // `id` stands for random cards of this rarity
        continue;
      }
      // Strings count only towards TotalStrings, whatever their rarity.
      const ItemConfig& item = items.GetItemConfig(id);
      (item.IsString() ? TotalStrings : TotalPerRarity[item.MetagameInfo.Rarity]) += amount;
    }
    for (const auto& [kind, amount] : reward.Tickets) TotalTickets += amount;
    // Only wildcards are counted here; other boosters leave the totals unchanged.
    for (const auto& [id, amount] : reward.Boosters)
      if (MetagameBoostersConfig::IsWildcard(id)) TotalWildcards += amount;
    TotalHardCurrency += reward.HardCurrency;
    TotalSoftCurrency += reward.SoftCurrency;
    TotalSkins += static_cast<int32_t>(reward.Skins.size());
  }
}

}  // namespace metagame
