#pragma once

#include "backend/services.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"

namespace backend {

// What a bag holds this time: `tour` is one of its tours or tutorials. Nobody has it yet: Wallet::Grant.
metagame::PackReward Draw(Services& services, const metagame::BagConfig& bag, std::string_view tour);

// Random cards, of so many kinds (0: of many), that players of a tour can get.
metagame::PackReward::Amounts DrawCards(Services& services, std::map<metagame::ItemRarity, int32_t> counts,
                                        int32_t different, std::string_view tour);
// For prizes that only say how many cards they bring: there are about five of each.
metagame::PackReward::Amounts DrawCards(Services& services, std::map<metagame::ItemRarity, int32_t> counts,
                                        std::string_view tour);

// The cards of a rarity that bags of a tour can hold, no strings.
std::vector<const metagame::ItemConfig*> CardsInBags(const Services& services, metagame::ItemRarity rarity,
                                                     std::string_view tour);
std::vector<const metagame::ItemConfig*> StringsInBags(const Services& services);
std::string_view WildcardOf(metagame::ItemRarity rarity);  // its booster

}  // namespace backend
