/*
 * Decides from an offer's expiry, skins, tickets and items whether it is worth showing, using the
 * functions and configuration that OfferChecks was given.
 */
#include "metagame/shop/offer_checks.h"

#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/rewards/reward_base.h"

namespace metagame {

bool OfferChecks::Valid(const Offer& offer) const {
  return !offer.Expired(*clock) && !OfferIsOnlyOwnedSkin(offer.Reward()) &&
         std::ranges::all_of(offer.Reward().Tickets, [&](const auto& ticket) {
           // An unset function lets the ticket pass; calling it would throw. A single ticket kind
           // that is off sale makes the whole offer invalid.
           return !isTicketOnSale || isTicketOnSale(ticket.first);
         });
}

std::vector<std::string> OfferChecks::UnknownRewardItems(const PackReward& reward) const {
  std::vector<std::string> unknown;
  for (const auto& [id, quantity] : reward.Items)
    if (items && !items->HasItem(id)) unknown.push_back(id);
  return unknown;
}

bool OfferChecks::HasAvailableRewardItems(const PackReward& reward) const {
  return UnknownRewardItems(reward).empty() && std::ranges::all_of(reward.Items, [&](const auto& item) {
           return !hasItemAsset || hasItemAsset(item.first);
         });
}

bool OfferChecks::OfferIsOnlyOwnedSkin(const PackReward& reward) const {
  const bool hasOwnedSkin = std::ranges::any_of(reward.Skins, isOwnedSkin);
  // An empty reward gives 0 == 0 and a lone owned skin 1 == 1, so both are true. An owned skin
  // with coins gives 2 == 1, and a lone new skin 1 == 0, so both stay on offer.
  return reward.ConvertToNewRewardsModel().size() == (hasOwnedSkin ? 1 : 0);
}

}  // namespace metagame
