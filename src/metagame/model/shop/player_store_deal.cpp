/*
 * Turns the JSON of one shop deal into a flat PlayerStoreDeal and works out what its next purchase
 * hands over. The private structs mirror the nesting of the JSON, and the FIELDS tables tie their
 * members to its keys, so that Read only has to flatten the result. Goods depends on
 * PurchaseCount: once UpdateBoughtItem has run, it describes the purchase after that one.
 */
#include "metagame/model/shop/player_store_deal.h"

#include "engine/core/fields.h"
#include "metagame/model/rewards/pack_reward.h"

namespace metagame {
namespace {

struct Price {
  int32_t hardCurrency = 0;
};
struct Metadata {
  int32_t initialPurchasePrice = 0, priceDeltaPerPurchase = 0;
  bool isAdPack = false, isBulkPack = false;
  int32_t bulkAmount = 0, bulkLockedPrice = 0, bulkUnlockedPrice = 0;
};
struct Pack {
  std::string packId, minTour;
  Price buyInfo;
  PackReward reward;
  int32_t initialPurchasePrice = 0, priceDeltaPerPurchase = 0, purchaseCountLimit = 0, lockedMultiplier = 0;
  // Stays optional so that Read can tell missing metadata from metadata that names no prices.
  std::optional<Metadata> metadata;
};
struct Deal {
  Pack packInfo;
  int32_t purchaseCount = 0;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;

FIELDS(metagame::Price, {"hardCurrency", &R::hardCurrency})
FIELDS(metagame::Metadata, {"initialPurchasePrice", &R::initialPurchasePrice, Optional},
       {"priceDeltaPerPurchase", &R::priceDeltaPerPurchase, Optional}, {"isAdPack", &R::isAdPack, Optional},
       {"isBulkPack", &R::isBulkPack, Optional}, {"bulkAmount", &R::bulkAmount, Optional},
       {"bulkLockedPrice", &R::bulkLockedPrice, Optional},
       {"bulkUnlockedPrice", &R::bulkUnlockedPrice, Optional})
FIELDS(metagame::Pack, {"packId", &R::packId, Optional}, {"minTour", &R::minTour, Optional},
       {"buyInfo", &R::buyInfo}, {"reward", &R::reward},
       {"initialPurchasePrice", &R::initialPurchasePrice, Optional},
       {"priceDeltaPerPurchase", &R::priceDeltaPerPurchase, Optional},
       {"purchaseCountLimit", &R::purchaseCountLimit, Optional},
       {"lockedMultiplier", &R::lockedMultiplier, Optional}, {"metadata", &R::metadata, Optional})
FIELDS(metagame::Deal, {"packInfo", &R::packInfo}, {"purchaseCount", &R::purchaseCount, Optional})

namespace metagame {

PlayerStoreDeal PlayerStoreDeal::Read(const json::Value& data) {
  const Deal deal = json::Read<Deal>(data, json::Complete, "deal");
  const Pack& pack = deal.packInfo;
  // If there is metadata, only its prices count, even if it names none.
  const Metadata metadata =
      pack.metadata.value_or(Metadata{.initialPurchasePrice = pack.initialPurchasePrice,
                                      .priceDeltaPerPurchase = pack.priceDeltaPerPurchase});
  // The reward moves to the heap because `deal` ends with this call. Copies of the returned deal,
  // such as those from UpdateBoughtItem, then share one reward.
  return {.PackId = pack.packId,
          .Cost = pack.buyInfo.hardCurrency,
          .PurchaseInitialPrice = metadata.initialPurchasePrice,
          .PriceDelta = metadata.priceDeltaPerPurchase,
          .PurchaseLimit = pack.purchaseCountLimit,
          .LockedMultiplier = pack.lockedMultiplier,
          .PurchaseCount = deal.purchaseCount,
          .Reward = std::make_shared<PackReward>(pack.reward),
          .MinTour = pack.minTour,
          .IsAdPack = metadata.isAdPack,
          .IsBulkPack = metadata.isBulkPack,
          .BulkAmount = metadata.bulkAmount,
          .BulkLockedPrice = metadata.bulkLockedPrice,
          .BulkUnlockedPrice = metadata.bulkUnlockedPrice};
}

// A gift gives its whole reward, other deals just the card that ItemReward returns, in the amount
// of Quantity. With IsBulkPack and a BulkAmount of 10, the first purchase gives 10 copies; it also
// sets PurchaseCount to 10, so the next one gives a single copy.
PackReward PlayerStoreDeal::Goods() const {
  if (IsGift()) return *Reward;
  PackReward cards;  // copies of a single card
  cards.Items[Reward->ItemReward().Id] = Quantity();
  return cards;
}

}  // namespace metagame
