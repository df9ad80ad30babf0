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
  // Returns a document's entries with the player's counts. Anything but a list is returned as it is.
  json::Value Count(const json::Value& entries, std::string (*idOf)(const json::Value& entry)) const;

 private:
  json::Value All() const;

  Player& _player;
  const std::string _kind;
};

// How often the player has bought a pack or an offer, for whatever price.
int64_t TimesBought(Player& player, const std::string& packId);

bool IsStoreSection(std::string_view name);  // of store.json
// String packs that aren't sold, because the running discount has no price for them.
std::vector<std::string> StringPacksWithoutPrice(const Services& services);
// The shop as this player's client gets it. The cards of the day stay for `tolerance` seconds after their end.
json::Value StoreFor(Services& services, Player& player, int64_t tolerance = 0);
json::Value RollingOffersFor(Services& services, Player& player);
// Adds a temporary offer to the player's shop. Returns it as clients read it.
json::Value AddOffer(Services& services, Player& player, const std::string& id, const json::Value& offer);
// After two defeats in a row, offers the player coins for the tour's entry, until they are bought or the next
// offer comes. Returns a pack without an id if there is no offer.
protos::PurchasePack OfferAfterDefeat(Services& services, Player& player, const std::string& tourId);

// What the device's store has taken money for.
struct Order {
  std::string transactionId, sku, packId, packType;
  std::string documents;  // version of the documents that offered it; empty: unknown
};

// A player's purchases in the shop. The stock is read as the client reads it, so both know the same prices.
class Purchase {
 public:
  Purchase(Services& services, Player& player);

  const metagame::ShopStock& Stock() const { return _stock; }
  void BuyPack(const std::string& id);  // a deal of the day or a pack for gems
  metagame::PackReward BuyOffer(const std::string& id, bool useGems);
  json::Value BuyTemporaryPack(const std::string& id);  // offered after the last match
  void BuyMilestone(const std::string& rollingOfferId, const std::string& milestoneId);
  // Gives what an order has paid for, once, and returns it as the pack's reward.
  json::Value ClaimOrder(const Order& order);
  void BuyMissingCards(const std::string& itemId);  // for the card's next level

  json::Value Answer(json::Value answer = json::Object()) const;  // adds the boosters that were given

 private:
  void Give(const metagame::PackReward& reward);
  json::Value GiveGoods(const metagame::PurchasePackData& pack, const json::Value& reward);
  const metagame::PurchasePackData& FindPack(const std::string& id) const;
  void RequireTour(const std::string& tourId) const;  // throws a Refusal if the player hasn't reached it

  Services& _services;
  Player& _player;
  Wallet _wallet;
  metagame::ShopStock _stock;
  json::Value _boosters = json::Array();
};

// Takes a card to its next level, for copies and coins. With `useGems`, gems replace coins that are missing.
void UpgradeCard(Services& services, Player& player, const std::string& itemId, bool useGems);

}  // namespace backend
