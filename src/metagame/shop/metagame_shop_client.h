#pragma once

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/reward_claimer.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Loads the shop and buys: for money, coins, gems and tokens. Callers must make sure that the player can pay.
// MetagamePurchaseBroker checks this for tokens, and for coins that gems may replace.
//
// Unless noted otherwise, the caches apply a purchase at once, before the back end answers, and the shop
// cache notifies its observers. Each task ends when the back end has confirmed the purchase. If it refuses,
// the game restarts and reloads everything. Unknown ids throw, and nothing has changed. Callers report
// purchases to analytics.
class MetagameShopClient final : public std::enable_shared_from_this<MetagameShopClient> {
 public:
  struct Services {
    std::shared_ptr<net::IMetagameClientQueue> queue;
    std::shared_ptr<const MetagameCacheCollection> caches;
    std::shared_ptr<const IRewardClaimer> rewards;
    std::shared_ptr<foundation::IStore> store;  // null: nothing is sold for money
  };

  explicit MetagameShopClient(Services services) : _services(std::move(services)) {}

  bool WaitingForRefresh() const { return _waitingForRefresh; }

  core::Task<json::Value> UpdateShop() const;  // returns data for the caches
  core::Task<> RefreshShop();                  // never fails: after an error the former shop stays
  core::Task<> TryRefreshShop();  // pauses after a failure, so that callers can repeat it at once
  core::Task<> GetNewCharacterUnlockedOffer(const std::string& characterId);

  core::Task<> BuySkinWithId(const std::string& packId);
  core::Task<> BuyConsumableWithId(const std::string& packId);
  core::Task<> BuyBoosterWithId(const std::string& packId);
  core::Task<> BuyCoinsPackWithId(const std::string& packId);
  // Bullseye tickets are only credited after the answer.
  core::Task<> BuyHardCurrencyTicketPackWithId(const std::string& packId);
  core::Task<> BuyHardCurrencyBullseyeTicketPackWithId(const std::string& packId);

  // Deals of the day. Cards that are new to the player are paid and credited only after the answer.
  core::Task<> BuyCardWithId(std::string dealId);
  // Returns the contents of a bag, if there is one.
  core::Task<std::optional<MetagameBagPrize>> BuyGiftPackWithId(std::string dealId);

  // Return the contents of a bag, which callers show and add to the caches. If the back end refuses, the
  // player pays nothing, and the game goes on.
  core::Task<MetagameBagPrize> BuyBagPackWithId(const std::string& packId);
  core::Task<MetagameBagPrize> OpenBoughtBag();

  struct BoughtOffer {
    ClaimedReward Reward;
    Payment Paid;
  };
  // Nothing changes before the answer.
  core::Task<BoughtOffer> BuyRemoteOfferWithCurrency(std::shared_ptr<const Offer> offer, bool useGems);
  struct TemporaryPack {
    BuyInfo Price;
    PackReward Reward;
  };
  core::Task<TemporaryPack> BuyTemporaryPack(const std::string& offerId);  // the last match's offer

  // Buys for money, in the store or at `checkout`. When the task ends, the goods are credited and all caches
  // updated. If the back end refuses an order, the player has paid anyway: the task fails, and the order
  // becomes pending.
  struct StorePurchase {
    foundation::StoreOutcome Outcome = foundation::StoreOutcome::Failed;
    std::string TransactionId;  // this and Reward are only set if it was bought
    ClaimedReward Reward;
  };
  core::Task<StorePurchase> PurchaseSKUAsync(std::string sku, std::string packId, std::string packType = {},
                                             std::shared_ptr<foundation::IWebCheckout> checkout = nullptr);
  // Claims one of the shop cache's pending orders. Nullopt if a login has brought the goods meanwhile.
  core::Task<std::optional<ClaimedReward>> ClaimPendingOrder(foundation::StoreOrder order);

  // Buys missing coins with gems, so that the player has at least this many.
  core::Task<> ConvertGemsToPayCoins(int32_t coins);
  core::Task<> BuyMissingCardsWithGems(const std::string& itemId, int32_t amount, int32_t consumedGems);

 private:
  core::Task<json::Value> Request(std::string_view method, const json::Value& wish);
  core::Task<> Buy(const ShopPacks& packs, const std::string& packId);
  core::Task<json::Value> Pay(const PurchasePackData& pack);
  core::Task<json::Value> Give(PackReward goods, core::Task<json::Value> request);  // credits goods at once
  core::Task<std::optional<ClaimedReward>> ClaimOrder(foundation::StoreOrder order,
                                                      net::MetagameErrorHandlingStrategy whenUnanswered);
  core::Task<> UpdateAfter(foundation::StoreOrder order) const;
  json::Value WithToken(std::string_view key, json::Value wish = json::Object()) const;
  MetagamePlayerCache& Player() const { return *_services.caches->PlayerCache; }
  MetagamePlayerShopCache& Shop() const { return *_services.caches->PlayerShopCache; }

  const Services _services;
  bool _waitingForRefresh = false;
};

}  // namespace metagame
