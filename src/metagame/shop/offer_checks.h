#pragma once

#include "metagame/model/shop/offer.h"

namespace metagame {

class ItemConfigCollection;

// Whether an offer can be shown to this player. An empty function answers yes.
struct OfferChecks {
  std::shared_ptr<const foundation::IClock> clock;
  std::shared_ptr<const ItemConfigCollection> items;  // null: all are known
  std::function<bool(const std::string& itemId)> hasItemAsset;
  std::function<bool(const std::string& skinId)> isOwnedSkin;  // never empty
  std::function<bool(const std::string& kind)> isTicketOnSale;  // an event stops selling before it ends

  bool Valid(const Offer& offer) const;
  std::vector<std::string> UnknownRewardItems(const PackReward& reward) const;
  bool HasAvailableRewardItems(const PackReward& reward) const;  // all known, with their pictures
  // That is all there is to it, also when there is nothing.
  bool OfferIsOnlyOwnedSkin(const PackReward& reward) const;
  bool IsDisplayable(const Offer& offer) const {
    return Valid(offer) && HasAvailableRewardItems(offer.Reward());
  }
};

}  // namespace metagame
