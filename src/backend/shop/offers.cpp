/*
 * Turns the offers of a document into those one player sees. OffersFor walks through lists, fixes
 * relative ends and the player's tour in the player's document at first sight, scales the coins
 * and finally states how much the pack is worth. Coins are scaled first, because ValueOf compares
 * the contents as the player gets them. Prices and contents are all converted to gems, through the
 * store's own packs and the tour's rate of coins. ShopTour also serves the ads and the badges.
 */
#include "backend/shop/offers.h"

#include "backend/times.h"
#include "backend/wallet.h"
#include "engine/core/fields.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"
#include "metagame/model/shop/metagame_shop_config.h"
#include "metagame/model/shop/shop_prices.h"

namespace backend {

namespace {

// The key under which an offer's end and tour are kept for a player, so offers with the same id
// share both.
std::string IdOf(const json::Value& offer) {
  return json::ToText(offer["id"].IsNull() ? offer["packInfo"]["packId"] : offer["id"]);
}

// Rounds up, so 4.99 counts as 5. An unknown product gives 0, which GemsFor drops and ValueOf
// treats as having no price.
double MoneyOf(const Services& services, const std::string& sku) {
  const auto& products = services.documents.Configs().ShopConfig->Skus();
  const auto product = products.find(sku);
  return product == products.end() ? 0 : std::ceil(product->second.Price);
}

// Returns how many gems this money buys, at the rate of the largest gem pack that costs no more. Larger packs
// have better rates.
double GemsFor(double money, const Services& services, const json::Value& store) {
  std::map<double, double> gemsByPrice;
  for (const json::Value& pack : store.At("gemPacks").Items()) {
    const json::Value& info = pack.At("packInfo");
    gemsByPrice[MoneyOf(services, info.At("buyInfo").At("productSku").Text())] =
        info.At("reward").At("hardCurrency").Real();
  }
  // Packs without a known price would lead to a division by zero below.
  gemsByPrice.erase(0);
  if (gemsByPrice.empty()) return 0;
  // Finds the first pack that costs more, then steps back. With packs of 500 gems for 5 and 1200
  // for 10, money of 8 takes the first rate and gives 800. Money of 3 is below all packs and uses
  // the smallest one's rate: 300. Stepping back also avoids reading the end of the map when the
  // money exceeds every price.
  auto pack = gemsByPrice.upper_bound(money);
  if (pack != gemsByPrice.begin()) --pack;
  return money * pack->second / pack->first;
}

// A bag that the store doesn't sell for this tour gives 0 and so adds nothing to a pack's worth.
double PriceOfBag(const json::Value& store, const std::string& tourId, const std::string& bag) {
  const json::Value packs = store["chestPacks"][tourId];
  if (packs.IsArray())
    for (const json::Value& pack : packs.Items())
      if (pack["packInfo"]["reward"]["chests"].Contains(bag))
        return pack["packInfo"]["buyInfo"]["hardCurrency"].Real();
  return 0;
}

}  // namespace

// Returns how many times its price a pack is worth, or 0 for a gift. Compares in gems, at the shop's own
// prices.
static double ValueOf(const Services& services, const json::Value& packInfo, double coinsPerGem) {
  const json::Value store = services.documents.Content("store");
  const auto cost = json::Read<metagame::BuyInfo>(packInfo["buyInfo"]);
  const double price = cost.Sku.empty() ? cost.HardCurrency + cost.SoftCurrency / coinsPerGem
                                        : GemsFor(MoneyOf(services, cost.Sku), services, store);
  // Covers gifts as well as products without a known price, and keeps the division below valid.
  if (price <= 0) return 0;
  const auto reward = json::Read<metagame::PackReward>(packInfo["reward"]);
  double worth = reward.HardCurrency + reward.SoftCurrency / coinsPerGem;
  for (const auto& [bag, count] : reward.Chests) worth += count * PriceOfBag(store, reward.ChestsTour, bag);
  const auto cards = metagame::MissingCardPrices::Read(store["purchaseAnyCardWithGemPricePolicy"]);
  const metagame::ItemConfigCollection& items = *services.documents.Configs().ItemsConfig;
  // Items count only if they are configured and their rarity has a price factor. The others are
  // left out, so the worth is rather too low than too high.
  for (const auto& [id, count] : reward.Items)
    if (items.HasItem(id))
      if (const auto factor = cards.FactorByRarity.find(items.GetItemConfig(id).MetagameInfo.Rarity);
          factor != cards.FactorByRarity.end())
        worth += count * double{factor->second};
  // Rounds to one decimal: 1234 gems' worth for 500 is 2.468 and becomes 2.5.
  return std::round(10 * worth / price) / 10;
}

// Follows the player's trophies, so the result can change between two requests. OffersFor stores
// it where an offer has to stay the same.
const std::string& ShopTour(const Services& services, Player& player) {
  return services.documents.Configs().TourConfig->GetReachedTour(Wallet(player).Trophies()).TourId;
}

// The store has either one rate for all tours or an object with a rate for each. A tour missing
// there is an error in the document, hence no Refusal.
double CoinsPerGem(const Services& services, std::string_view tour) {
  const json::Value rate = services.documents.Content("store").At("goldPerGem");
  if (rate.IsObject() && !rate.Contains(tour))
    throw core::Format("store/goldPerGem: there is no rate for " + std::string(tour));
  return (rate.IsObject() ? rate.At(tour) : rate).Real();
}

json::Value WithCoinsOfTour(const Services& services, std::string_view tour, json::Value packInfo) {
  json::Value reward = packInfo["reward"];
  const json::Value coins = reward["softCurrency"],
                    rates = services.documents.Content("store").At("goldPerGem");
  // Leaves packs alone that have no coins, that are sold for money, or whose store has a single
  // rate for all tours.
  if (!coins.IsNumber() || !packInfo["buyInfo"]["productSku"].IsNull() || !rates.IsObject()) return packInfo;
  const metagame::TourConfig& first =
      services.documents.Configs().TourConfig->GetHighestTourFromTrophies(0, false);
  // Keeps the coins' worth in gems the same in every tour. At 20 coins per gem in the first tour
  // and 50 in this one, 1000 coins become 2500, which is 50 gems in both.
  const double growth = CoinsPerGem(services, tour) / CoinsPerGem(services, first.TourId);
  reward.Set("softCurrency", std::llround(coins.Real() * growth));
  packInfo.Set("reward", reward);
  return packInfo;
}

// Returns the value stored for an offer. The first time, stores what `say` returns.
template <class Say>
static json::Value GetOrKeep(Player& player, const char* section, const std::string& id, Say say) {
  json::Value kept = player.data[section];
  if (!kept.IsObject()) kept = json::Object();
  // `say` runs only if nothing is stored under this id, so later changes to the document don't
  // move an end that a player has already been given.
  if (!kept.Contains(id)) {
    kept.Set(id, say());
    player.data.Set(section, kept);
  }
  return kept[id];
}

json::Value OffersFor(Services& services, Player& player, json::Value offers, std::string_view end) {
  if (offers.IsArray()) {
    json::Value made = json::Array();
    for (const json::Value& offer : offers.Items()) made.Add(OffersFor(services, player, offer, end));
    return made;
  }
  if (!offers.IsObject()) return offers;

  std::string tour = ShopTour(services, player);
  // Only a text that starts with "<" is relative to the first sight. Offers with a fixed end or
  // none aren't stored, and follow the player's tour as it changes.
  if (const json::Value until = offers[end]; until.IsText() && until.Text().starts_with('<')) {
    const std::string id = IdOf(offers);
    offers.Set(end, GetOrKeep(player, "offerEnds", id, [&] { return WithTimes(until, services.clock); }));
    const std::string first =
        json::ToText(GetOrKeep(player, "offerTours", id, [&] { return json::Value(tour); }));
    // The stored tour may have been removed from the configuration since; then the present one
    // applies.
    if (services.documents.Configs().TourConfig->TourExists(first)) tour = first;
  }
  if (json::Value pack = WithCoinsOfTour(services, tour, offers["packInfo"]); pack.IsObject()) {
    json::Value metadata = pack["metadata"].IsObject() ? pack["metadata"] : json::Object();
    // A value written in the document wins over the calculated one.
    if (!metadata.Contains("offerValue")) {
      metadata.Set("offerValue", ValueOf(services, pack, CoinsPerGem(services, tour)));
      pack.Set("metadata", metadata);
    }
    offers.Set("packInfo", pack);
  }
  return offers;
}

// Searches depth first and returns the first hit. The pointer leads into `document`, so the caller
// must keep that alive and unchanged while using it.
const json::Value* FindPackEntry(const json::Value& document, std::string_view packId) {
  if (document.IsArray()) {
    for (const json::Value& item : document.Items())
      if (const json::Value* found = FindPackEntry(item, packId)) return found;
  } else if (document.IsObject()) {
    if (document["packInfo"]["packId"] == json::Value(packId)) return &document;
    for (const auto& [key, value] : document.Members())
      if (const json::Value* found = FindPackEntry(value, packId)) return found;
  }
  return nullptr;
}

}  // namespace backend
