/*
 * Lists the game's shop in the form of the platform's store and sells from it. For each request a
 * Purchase supplies the player's current stock, and a Catalogue turns it into products and
 * sections, leaving out what this player can't get here. Buying a product looks it up in such a
 * catalogue first and then leaves the payment to the Purchase. Offers go straight to the Purchase,
 * without a catalogue.
 */
#include "backend/inventory.h"
#include "backend/platform/player_route.h"
#include "backend/shop/offers.h"
#include "backend/shop/store.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {

namespace {

// Splits a reward into the two kinds that the store knows: coins and gems become amounts by
// currency, everything else becomes an item with its quantity in the custom fields.
json::Value GoodsOf(const metagame::PackReward& reward) {
  using namespace metagame::RewardIds;
  json::Value currencies = json::Object(), items = json::Array();
  for (const auto& entry : reward.Entries())
    if (entry->Id == kSoftCurrencyRewardId || entry->Id == kHardCurrencyRewardId)
      currencies.Set(entry->Id, entry->Quantity);
    else
      items.Add(json::Object(
          {{"itemInfoId", entry->Id}, {"customFields", json::Object({{"quantity", entry->Quantity}})}}));
  return json::Object({{"currencies", currencies}, {"items", items}});
}

// The game's shop as the platform's store lists it. Contains only goods that are free or have the same price
// in gems for all players.
class Catalogue {
 public:
  // All work happens here: afterwards the catalogue only reads its two lists, and it keeps no
  // reference to `stock`.
  Catalogue(Services& services, Player& player, const metagame::ShopStock& stock)
      : _services(services), _tour(_tours.GetTourById(ShopTour(services, player))) {
    AddPacks("coins", stock.Coins);
    AddPacks("bags", stock.Bags);
    AddPacks("strings", stock.Consumables);
    AddPacks("drinks", stock.Boosters);
    // Both kinds of tickets share a section, which Add() lists just once.
    AddPacks("tickets", stock.Tickets);
    AddPacks("tickets", stock.BullseyeTickets);
    const Inventory inventory(player, services);
    // A pack is left out as soon as the player owns one of its skins, even if others in it would
    // be new. The rest can be bought once, hence a supply of 1 of 1.
    for (const auto& [id, pack] : stock.Skins)
      if (std::ranges::none_of(pack->Reward.Skins,
                               [&](const std::string& skin) { return inventory.skins.contains(skin); }))
        AddPack("outfits", *pack, Limited(1, 1));
    for (const metagame::PlayerStoreDeal& deal : stock.Items) AddDeal(deal, stock.ExpirationTime);
  }

  json::Value Content() const { return json::Object({{"sections", _sections}, {"products", _products}}); }

  // Finds only what the constructor listed, so a pack of a later tour or one with an owned skin is
  // answered with 404. The reference is valid as long as the catalogue is.
  const json::Value& Find(const std::string& id) const {
    const auto product = std::ranges::find(_products.Items(), json::Value(id),
                                           [](const json::Value& product) { return product["id"]; });
    if (product == _products.Items().end()) throw HttpRefusal(404, "there is no such product");
    return *product;
  }

 private:
  static json::Value Limited(int32_t initialSupply, int32_t supply) {
    return json::Object({{"isSupplyLimited", true},
                         {"initialSupply", initialSupply},
                         {"supply", supply},
                         {"isTimeLimited", false}});
  }

  // Adds a product and, with the first product of a section, the section itself. Sections without
  // products therefore don't appear.
  void Add(const char* section, const std::string& id, const std::string& minTour, int32_t gems,
           const metagame::PackReward& reward, const json::Value& limits) {
    // A pack of the player's own tour passes, only those of later tours are dropped.
    if (_tours.GetTourById(minTour) > _tour) return;
    json::Value price = json::Object();
    // Free goods keep an empty list of currencies instead of a price of 0 gems.
    if (gems > 0) price.Set("hardCurrency", gems);
    json::Value product = json::Object({{"id", id},
                                        {"type", "pack"},
                                        {"price", json::Object({{"currencies", price}})},
                                        {"content", GoodsOf(reward)},
                                        {"metadata", json::Object()}});
    // The limits become members of the product itself, beside its id and price.
    for (const auto& [name, value] : limits.Members()) product.Set(name, value);
    product.Set("sectionIds", json::Array({section}));
    _products.Add(std::move(product));
    const json::Value entry = json::Object({{"id", section}, {"metadata", json::Object()}});
    if (std::ranges::find(_sections.Items(), entry) == _sections.Items().end()) _sections.Add(entry);
  }

  void AddPack(const char* section, const metagame::PurchasePackData& pack, const json::Value& limits) {
    using enum metagame::BuyInfo::CurrencyType;
    // Packs sold for any other currency are left out, as `price` can only name gems.
    if (const auto currency = pack.BuyInfo.Currency(); currency == Hard || currency == None)
      Add(section, pack.Id, pack.MinTour, pack.BuyInfo.HardCurrency, pack.Reward, limits);
  }
  void AddPacks(const char* section, const metagame::ShopPacks& packs) {
    // The two zeros don't mean sold out, because the supply isn't limited.
    const json::Value unlimited = json::Object(
        {{"isSupplyLimited", false}, {"initialSupply", 0}, {"supply", 0}, {"isTimeLimited", false}});
    for (const auto& [id, pack] : packs) AddPack(section, *pack, unlimited);
  }
  // For goods that differ by tour, only the packs of the player's tour count. Without an entry for
  // it nothing is added.
  void AddPacks(const char* section, const core::OrderedMap<std::string, metagame::ShopPacks>& tours) {
    if (const auto packs = tours.find(_tour.TourId); packs != tours.end()) AddPacks(section, packs->second);
  }

  // Adds a deal if it is a gift without a video. The prices of other deals depend on the player's cards.
  void AddDeal(const metagame::PlayerStoreDeal& deal, int64_t end) {
    constexpr int64_t day = 86400;
    if (!deal.IsGift() || deal.IsAdPack) return;
    json::Value limits = Limited(deal.PurchaseLimit, deal.RemainingPurchases());
    // Limited() has set this to false; a deal ends with the stock, so it is overwritten.
    limits.Set("isTimeLimited", true);
    // The integer division drops the time of day: 1,700,000,000 / 86,400 is 19,675, which gives
    // 1,699,920,000, the start of that day.
    limits.Set("availabilityStartTime", Clock::ToText(_services.clock.Now() / day * day));
    limits.Set("availabilityEndTime", Clock::ToText(end));
    Add("daily", deal.PackId, deal.MinTour, 0, deal.Goods(), limits);
  }

  // The order of these members matters, as they are initialised in it: `_tours` reads `_services`,
  // and `_tour` is looked up in `_tours`.
  Services& _services;
  const metagame::MetagameTourConfigs& _tours = *_services.documents.Configs().TourConfig;
  const metagame::TourConfig& _tour;
  json::Value _sections = json::Array(), _products = json::Array();
};

}  // namespace

// Opens the game's shop to the platform's store: both have the same prices and spend the same balance.
void AddStoreService(httplib::Server& server, const SharedPlatform& platform) {
  server.Get("/v1/store-content", PlayerRoute(platform, [](const PlayerRequest& request) {
               Player& player = request.Asker();
               const Purchase purchase(request.services, player);
               const Catalogue catalogue(request.services, player, purchase.Stock());
               return json::Object({{"storeContent", catalogue.Content()}});
             }));
  server.Post("/v1/products/buy", PlayerRoute(platform, [](const PlayerRequest& request) {
                Player& player = request.Asker();
                const std::string id = BodyOf(request.http).At("productId").Text();
                Purchase purchase(request.services, player);
                const Catalogue catalogue(request.services, player, purchase.Stock());
                // Find() throws for goods that aren't listed, so it has to run before anything is
                // paid. The content is copied from the catalogue as it was before the purchase.
                const json::Value content = catalogue.Find(id).At("content");
                purchase.BuyPack(id);
                return json::Object({{"content", content}});
              }));
  server.Post("/v1/offers/products/buy", PlayerRoute(platform, [](const PlayerRequest& request) {
                const json::Value body = BodyOf(request.http);
                const std::string offer = body.At("offerId").Text();
                Purchase purchase(request.services, request.Asker());
                // "undefined" is what JavaScript makes of a missing value in a text. The product's
                // id then takes the offer's place and is read only in this case.
                const metagame::PackReward goods = purchase.BuyOffer(
                    offer == "undefined" ? body.At("productId").Text() : offer, /*useGems=*/false);
                return json::Object({{"content", GoodsOf(goods)}});
              }));
}

}  // namespace backend
