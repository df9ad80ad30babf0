/*
 * Builds a PackReward from either an opened bag's prize or a flat map of ids and amounts. The
 * first form already has its prizes sorted by kind and mostly copies them. The second has to find
 * out each id's kind by asking the configuration documents in turn.
 */
#include "metagame/model/rewards/listed_prizes.h"

#include "metagame/model/metagame_config_collection.h"

namespace metagame {

PackReward PackOf(const MetagameBagPrize& prize) {
  // Takes the base coins without those converted from surplus wildcards; the metadata added below
  // tells about the wildcards.
  PackReward pack{.HardCurrency = prize.HardCurrency, .SoftCurrency = prize.BaseSoftCurrency};
  const auto add = [](PackReward::Amounts& amounts, const std::vector<BagItemPrize>& prizes) {
    // Sums repeated ids, so entries of 2 and 3 for one item become 5.
    for (const auto& [id, quantity] : prizes) amounts[id] += quantity;
  };
  add(pack.Items, prize.Items);
  add(pack.Boosters, prize.Boosters);
  add(pack.Tickets, prize.Tickets);
  for (const BagItemPrize& title : prize.Titles) pack.Titles.push_back(title.Id);
  // Just the metadata is taken from this list. Its amounts repeat the prizes added above and would
  // double them.
  for (const auto& entry : prize.RewardContent)
    if (entry->WildcardCap()) pack.BoosterMetadata[entry->Id] = entry->Metadata;
  return pack;
}

PackReward PackOf(const core::OrderedMap<std::string, int64_t>& amounts,
                  const MetagameConfigCollection& documents) {
  PackReward pack;
  for (const auto& [id, wide] : amounts) {
    const auto amount = static_cast<int32_t>(wide);
    // The first match decides, so the currency ids are tested before any configuration. Two ids
    // lead to coins, hence the sum. An id that matches no branch is left out of the pack.
    if (id == RewardIds::kSoftCurrencyRewardId || id == "TowerOfFortuneFallbackCurrency")
      pack.SoftCurrency += amount;
    else if (id == RewardIds::kHardCurrencyRewardId)
      pack.HardCurrency += amount;
    else if (documents.ItemsConfig->HasItem(id))
      pack.Items[id] = amount;
    else if (documents.SkinsConfig->HasSkin(id))
      pack.Skins.push_back(id);
    else if (documents.BoostersConfig->IsValidBooster(id))
      pack.Boosters[id] = amount;
    else if (documents.TokensConfig->HasToken(id))
      pack.Tickets[id] = amount;
    else if (id.starts_with("match::")) {
      // Ids that differ but share a subtype are added up under one key.
      pack.Chests[std::string(BagRewardConfig::ExtractBagSubtype(id))] += amount;
      pack.ChestsTour = BagRewardConfig::ExtractBagTourId(id);
    }
  }
  return pack;
}

}  // namespace metagame
