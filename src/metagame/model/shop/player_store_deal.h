#pragma once

namespace json {
class Value;
}

namespace metagame {

struct PackReward;

// A deal of the shop: daily cards, gifts, packs for watching a video, or packs with a bulk of cards as the
// first purchase.
struct PlayerStoreDeal {
  std::string PackId;
  int32_t Cost = 0;  // gems; 0 is a gift
  int32_t PurchaseInitialPrice = 0, PriceDelta = 0, PurchaseLimit = 0;
  int32_t LockedMultiplier = 1;  // for the price of cards that the player doesn't own yet
  int32_t PurchaseCount = 0;
  std::shared_ptr<const PackReward> Reward;
  std::string MinTour;
  bool IsAdPack = false, IsBulkPack = false;
  int32_t BulkAmount = 0, BulkLockedPrice = 0, BulkUnlockedPrice = 0;

  static PlayerStoreDeal Read(const json::Value& data);  // includes the player's PurchaseCount

  bool IsGift() const { return Cost == 0; }
  bool IsAvailable() const { return PurchaseCount < PurchaseLimit; }

  // The price of the next purchase. `unlocked`: whether the player owns the card.
  int32_t ItemCost(bool unlocked) const {
    if (IsGift()) return Cost;
    if (IsNextInBulk()) return unlocked ? BulkUnlockedPrice : BulkLockedPrice;
    return unlocked ? PurchaseInitialPrice + PurchaseCount * PriceDelta
                    : PurchaseInitialPrice * LockedMultiplier;
  }
  int32_t Quantity() const { return IsNextInBulk() ? BulkAmount : 1; }
  PackReward Goods() const;  // what the next purchase gives
  int32_t RemainingPurchases() const { return IsNextInBulk() ? -1 : PurchaseLimit - PurchaseCount; }
  PlayerStoreDeal UpdateBoughtItem() {
    PurchaseCount = IsNextInBulk() ? BulkAmount : PurchaseCount + 1;
    return *this;
  }

  bool IsNextInBulk() const { return IsBulkPack && PurchaseCount == 0; }
};

}  // namespace metagame
