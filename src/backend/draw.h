#pragma once

#include "backend/services.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"

namespace backend {

// Draws the contents of a bag, for Wallet::Grant. `tour` is one of the bag's tours or tutorials.
metagame::PackReward Draw(Services& services, const metagame::BagConfig& bag, std::string_view tour);

// Draws random cards that players of a tour can get. `different` says how many kinds, 0 as many as possible.
metagame::PackReward::Amounts DrawCards(Services& services, std::map<metagame::ItemRarity, int32_t> counts,
                                        int32_t different, std::string_view tour);
// For prizes that only say how many cards they bring: draws about five copies of each.
metagame::PackReward::Amounts DrawCards(Services& services, std::map<metagame::ItemRarity, int32_t> counts,
                                        std::string_view tour);

// The cards of a rarity that bags of a tour can hold, without strings.
std::vector<const metagame::ItemConfig*> CardsInBags(const Services& services, metagame::ItemRarity rarity,
                                                     std::string_view tour);
std::vector<const metagame::ItemConfig*> StringsInBags(const Services& services);
// Removes the choices that `isUnwanted` names, unless nothing else would be left.
template <class Choice, class Condition>
void RemoveUnlessAll(std::vector<Choice>& choices, const Condition& isUnwanted) {
  if (!std::ranges::all_of(choices, isUnwanted)) std::erase_if(choices, isUnwanted);
}
std::string_view WildcardOf(metagame::ItemRarity rarity);  // id of the booster

}  // namespace backend
