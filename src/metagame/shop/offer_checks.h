#pragma once

#include "metagame/model/shop/offer.h"

namespace metagame {

class ItemConfigCollection;

// Checks whether an offer can be shown to this player. Functions that aren't set count as true.
struct OfferChecks {
  std::shared_ptr<const foundation::IClock> clock;
  std::shared_ptr<const ItemConfigCollection> items;  // null: all are known
  std::function<bool(const std::string& itemId)> hasItemAsset;
  std::function<bool(const std::string& skinId)> isOwnedSkin;   // must be set
  std::function<bool(const std::string& kind)> isTicketOnSale;  // events stop selling tickets before they end

  bool Valid(const Offer& offer) const;
  std::vector<std::string> UnknownRewardItems(const PackReward& reward) const;
  bool HasAvailableRewardItems(const PackReward& reward) const;  // all are known and have pictures
  // True if the reward is nothing but a skin that the player owns, or empty.
  bool OfferIsOnlyOwnedSkin(const PackReward& reward) const;
  bool IsDisplayable(const Offer& offer) const {
    return Valid(offer) && HasAvailableRewardItems(offer.Reward());
  }
};

}  // namespace metagame
