#pragma once

#include "backend/services.h"
#include "backend/wallet.h"
#include "metagame/model/shop/shop_stock.h"

namespace protos {
class PurchasePack;
}

namespace backend {

// How often the player has bought things of one kind, by their ids.
class Purchases {
 public:
  Purchases(Player& player, std::string kind) : _player(player), _kind(std::move(kind)) {}

  int64_t Of(std::string_view id) const;
  void Set(std::string_view id, int64_t count);
  void Forget();
  // Entries of a document with the player's counts. What is no list of them stays as it is.
  json::Value Count(const json::Value& entries, std::string (*idOf)(const json::Value& entry)) const;

 private:
  json::Value All() const;

  Player& _player;
  const std::string _kind;
};

// How often he has bought a pack or an offer, for whatever price.
int64_t TimesBought(Player& player, const std::string& packId);

bool IsStoreSection(std::string_view name);  // of store.json
// That aren't sold: strings have a discount whose table lacks them.
std::vector<std::string> StringPacksWithoutPrice(const Services& services);
// The shop as this player's client gets it.
json::Value StoreFor(Services& services, Player& player);
json::Value RollingOffersFor(Services& services, Player& player);
// Puts an offer that was made for the moment into his shop, until it ends. Returns it as clients get it.
json::Value AddOffer(Services& services, Player& player, const std::string& id, const json::Value& offer);
// After two defeats in a row he is offered coins for the tour's entry, until he buys them or gets the next
// offer. Without an id there is none.
protos::PurchasePack OfferAfterDefeat(Services& services, Player& player, const std::string& tourId);

// What the device's store has taken money for.
struct Order {
  std::string transactionId, sku, packId, packType;
  std::string documents;  // by whose version it was sold; empty: nobody knows
};

// What he buys there. The stock is read as his client reads it, so both sides know the same prices.
class Purchase {
 public:
  Purchase(Services& services, Player& player);

  const metagame::ShopStock& Stock() const { return _stock; }
  void Pay(const metagame::BuyInfo& price,
           bool useGems);               // Refusal when there isn't enough, or it costs money
  void BuyPack(const std::string& id);  // a deal of the day or a pack for gems
  metagame::PackReward BuyOffer(const std::string& id, bool useGems);
  json::Value BuyTemporaryPack(const std::string& id);  // what he got after his last match
  void BuyMilestone(const std::string& rollingOfferId, const std::string& milestoneId);
  // Gives him what he has paid for, once, and returns it as the pack's reward.
  json::Value ClaimOrder(const Order& order);
  void BuyMissingCards(const std::string& itemId);            // for the card's next level
  void UpgradeCard(const std::string& itemId, bool useGems);  // for coins and copies
  void ConvertGemsToPayCoins(int32_t coins);

  json::Value Answer(json::Value answer = json::Object()) const;  // with the boosters that he got, if any

 private:
  void Give(const metagame::PackReward& reward);
  json::Value GiveGoods(const metagame::PurchasePackData& pack, const json::Value& reward);
  const metagame::PurchasePackData& FindPack(const std::string& id) const;
  void WantTour(const std::string& tourId) const;  // Refusal before he has reached it

  Services& _services;
  Player& _player;
  Wallet _wallet;
  metagame::ShopStock _stock;
  json::Value _boosters = json::Array();
};

}  // namespace backend
