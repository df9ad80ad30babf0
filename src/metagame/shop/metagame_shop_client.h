#pragma once

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/caches/reward_claimer.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Loads the shop and buys, for money, coins, gems and tokens. Whoever buys has made sure that the player can pay; the
// MetagamePurchaseBroker knows it of tokens, and of coins that gems make up for.
//
// What a purchase changes shows at once, before its answer, unless it says otherwise: the shop cache's observers hear
// of each. Each task ends when the back end has confirmed it; when it refuses, the game restarts and loads everything
// anew. An id that the shop doesn't have is an error, and nothing has changed. Analytics hear of purchases from whoever
// buys.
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

  core::Task<json::Value> UpdateShop() const;  // for the caches
  core::Task<> RefreshShop();                  // never fails: the former shop stays
  core::Task<> TryRefreshShop();               // ends once there is sense in trying again
  core::Task<> GetNewCharacterUnlockedOffer(const std::string& characterId);

  core::Task<> BuySkinWithId(const std::string& packId);
  core::Task<> BuyConsumableWithId(const std::string& packId);
  core::Task<> BuyBoosterWithId(const std::string& packId);
  core::Task<> BuyCoinsPackWithId(const std::string& packId);
  // Bullseye tickets are there after the answer.
  core::Task<> BuyHardCurrencyTicketPackWithId(const std::string& packId);
  core::Task<> BuyHardCurrencyBullseyeTicketPackWithId(const std::string& packId);

  // A day's deals. A card that is new to the player is paid and there after the answer.
  core::Task<> BuyCardWithId(std::string dealId);
  core::Task<std::optional<MetagameBagPrize>> BuyGiftPackWithId(std::string dealId);  // with a bag's content

  // What was in a bag. Whoever opens it shows it and adds it to the caches. A refused one costs nothing, and the
  // game goes on.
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
  core::Task<TemporaryPack> BuyTemporaryPack(const std::string& offerId);  // the last match's

  // For money, in the store or at the given checkout. What it gives is the player's once the task ends, with all that comes with it. When the back end
  // refuses an order, the money is taken all the same: the task fails, and the order is pending.
  struct StorePurchase {
    foundation::StoreOutcome Outcome = foundation::StoreOutcome::Failed;
    std::string TransactionId;  // the rest is of what was bought
    ClaimedReward Reward;
  };
  core::Task<StorePurchase> PurchaseSKUAsync(std::string sku, std::string packId, std::string packType = {},
                                             std::shared_ptr<foundation::IWebCheckout> checkout = nullptr);
  // One that the shop cache had pending. Nothing when a login has brought its goods meanwhile.
  core::Task<std::optional<ClaimedReward>> ClaimPendingOrder(foundation::StoreOrder order);

  // The balance covers so many coins afterwards.
  core::Task<> ConvertGemsToPayCoins(int32_t coins);
  core::Task<> BuyMissingCardsWithGems(const std::string& itemId, int32_t amount, int32_t consumedGems);

 private:
  core::Task<json::Value> Request(std::string_view method, const json::Value& wish);
  core::Task<> Buy(const ShopPacks& packs, const std::string& packId);
  core::Task<json::Value> Pay(const PurchasePackData& pack);
  core::Task<json::Value> Give(PackReward goods, core::Task<json::Value> request);  // at once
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
