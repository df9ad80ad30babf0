#pragma once

#include "metagame/model/shop/offer.h"

namespace metagame {

// A chain of packs that players buy or claim one after the other.
class RollingOffer {
 public:
  RollingOffer(const json::Value& data, const foundation::IClock& clock);

  std::string Id;
  int64_t Start = 0, End = 0;  // Unix seconds
  OfferMetadata Metadata;
  std::vector<Offer> Milestones;

  int32_t PurchaseLimit() const { return static_cast<int32_t>(Milestones.size()); }
  int32_t PurchaseCount() const;                                 // counts all steps up to the last one bought
  const Offer* GetCurrentMilestone() const;                      // null if all are used up
  bool SetClaimed(std::string_view milestoneId);                 // false if unknown
  int64_t RemainingTime(const foundation::IClock& clock) const;  // seconds, not below 0
  bool SoldOut() const { return PurchaseCount() >= PurchaseLimit(); }
};

}  // namespace metagame
