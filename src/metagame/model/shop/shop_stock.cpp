/*
 * Keeps the shop's packs, offers and rates in step with the store JSON. Update walks the table
 * kSections in order, and each section reads its part into the fields of ShopStock. Errors are
 * contained at two levels: TryParse drops a single unreadable entry, while Update catches what
 * escapes it and goes on with the next section. Most pack lists are replaced as a whole, but
 * remote offers are merged, since offers can also arrive between updates through AddRemoteOffer
 * and AddCharacterUnlockedPacks. The price methods at the end rely on the rates that Update has
 * derived from the packs.
 */
#include "metagame/model/shop/shop_stock.h"

#include "engine/core/fields.h"
#include "engine/core/numbers.h"
#include "foundation/time/clock.h"
#include "foundation/time/date_extensions.h"
#include "metagame/model/shop/metagame_shop_config.h"
#include "platform/modules/logger.h"
#include "platform/modules/observability_tools_wrapper.h"

namespace metagame {

namespace {

using platform::Logger;
using platform::ObservabilityToolsWrapper;

// Finds an id for the log, even in an entry that can't be read: its own id first, then that of its
// pack.
std::string IdOf(const json::Value& entry) {
  for (const json::Value& id : {entry["id"], entry["packInfo"]["packId"]})
    if (!id.IsNull()) return json::ToText(id);
  return "unknown";
}

// Returns nullopt for an unreadable entry, and logs it.
template <class Read>
auto TryParse(const char* type, const json::Value& entry, Read read) -> std::optional<decltype(read(entry))> {
  // Thrown outside the try block, so a value of the wrong kind isn't skipped like a bad entry but
  // ends the caller's whole list. Null passes, because some readers accept it or take their data
  // from elsewhere.
  if (!entry.IsObject() && !entry.IsNull()) throw core::InvalidCast("an entry is no object");
  try {
    return read(entry);
  } catch (const core::Error& error) {
    const std::string id = IdOf(entry);
    Logger::LogError(error, "Skipping shop entry of type '{0}' (id={1})", {type, id});
    ObservabilityToolsWrapper::RecordException(error, {{"shopEntryType", type}, {"shopEntryId", id}});
    return std::nullopt;
  }
}

std::optional<Offer> TryParseRemote(const json::Value& entry) {
  return TryParse("RemoteOffer", entry, &Offer::ReadRemote);
}

// The items of a list that may be missing.
std::vector<json::Value> ListOf(const json::Value& value) {
  // Null gives an empty list. For sections that replace their packs, a missing list therefore
  // clears them.
  if (value.IsNull()) return {};
  const auto items = value.Items();
  return {items.begin(), items.end()};
}

ShopPacks LoadPacks(const json::Value& entries) {
  ShopPacks packs;
  for (const json::Value& entry : ListOf(entries)) {
    const auto pack = TryParse("PurchasePackData", entry, [](const json::Value& entry) {
      return std::make_shared<const PurchasePackData>(PurchasePackData::Read(entry["packInfo"]));
    });
    if (!pack) continue;
    const std::string& id = (*pack)->Id;
    // Also outside TryParse: an empty or repeated id rejects the whole list. ReadPacks assigns
    // only after a full load, so the former packs then stay.
    if (id.empty() || !packs.try_emplace(id, *pack).second)
      throw core::DuplicateKey(id.empty() ? "a pack has no id" : "there are two packs " + id);
  }
  return packs;
}

core::OrderedMap<std::string, ShopPacks> LoadPacksByTour(const json::Value& tours) {
  core::OrderedMap<std::string, ShopPacks> packs;
  // Adds the tours in the order of the JSON, as UpdateGemsConversion takes its rate from the last
  // one.
  if (!tours.IsNull())
    for (const json::Member& tour : tours.Members()) packs.Add(tour.key, LoadPacks(tour.value));
  return packs;
}

// The result points into the vector, so it must not be used after the vector has grown.
const std::shared_ptr<Offer>* FindOffer(const Offers& offers, const std::string& id) {
  const auto found = std::ranges::find(offers, id, [](const auto& offer) { return offer->Id; });
  return found == offers.end() ? nullptr : &*found;
}

}  // namespace

// One step of Update: the name for logs, the key of its JSON, and the function that stores the
// result.
struct ShopStock::Section {
  const char* name;
  std::string_view key;
  void (*read)(ShopStock& stock, const json::Value& value);

  // Takes the target field as a template argument, which makes each instance a plain function that
  // fits the `read` pointer of the table.
  template <ShopPacks ShopStock::*Packs>
  static void ReadPacks(ShopStock& stock, const json::Value& entries) {
    stock.*Packs = LoadPacks(entries);
  }
};

// Later sections depend on earlier ones: prices on packs, selected skins on skins. Sections without a key
// read the whole store.
const ShopStock::Section ShopStock::kSections[] = {
    {"UpdateItems", "itemPacks",
     [](ShopStock& stock, const json::Value& entries) {
       // Collected apart from stock.Items, so that an error in the list leaves the former deals in
       // place.
       std::vector<PlayerStoreDeal> deals;
       for (const json::Value& entry : ListOf(entries))
         if (auto deal = TryParse("PlayerStoreDeal", entry, &PlayerStoreDeal::Read))
           deals.push_back(*std::move(deal));
       stock.Items = std::move(deals);
     }},
    {"UpdateCoinsPacks", "goldPacks",
     [](ShopStock& stock, const json::Value& tours) { stock.Coins = LoadPacksByTour(tours); }},
    {"UpdateChestPacks", "chestPacks",
     [](ShopStock& stock, const json::Value& tours) { stock.Bags = LoadPacksByTour(tours); }},
    {"UpdateGemPacks", "gemPacks", &Section::ReadPacks<&ShopStock::Gems>},
    {"UpdateGemPromotionPacks", "gemPromotionPacks", &Section::ReadPacks<&ShopStock::GemsPromotions>},
    {"UpdateGemPlusPromotionPacks", "gemPlusPromotionPacks",
     &Section::ReadPacks<&ShopStock::GemsPlusPromotions>},
    {"UpdateBullseyeTicketPacks", "bullseyeTicketPacks", &Section::ReadPacks<&ShopStock::BullseyeTickets>},
    {"UpdateRemotePacks", "segmentedPacks",
     [](ShopStock& stock, const json::Value& entries) {
       stock.MergeRemoteOffers(stock.RemoteOffers, entries);
     }},
    {"UpdateSubscriptionPacks", "subscriptionPacks", &Section::ReadPacks<&ShopStock::Subscriptions>},
    {"UpdatePiggyBankPacks", "piggyBankPacks", &Section::ReadPacks<&ShopStock::PiggyBanks>},
    {"UpdateChampionBadgePacks", "championBadgePacks", &Section::ReadPacks<&ShopStock::ChampionBadges>},
    {"UpdateCoinsPiggyBank", "coinsPiggyBankPacks", &Section::ReadPacks<&ShopStock::CoinsPiggyBanks>},
    {"UpdateSpecialPacks", "specialPacks",
     [](ShopStock& stock, const json::Value& entries) {
       // An offer whose id is already present is dropped, so the existing object keeps its state
       // across updates.
       for (const json::Value& entry : ListOf(entries))
         if (auto offer = TryParse("WelcomeOffer", entry, &Offer::ReadWelcome);
             offer && !FindOffer(stock.SpecialOffers, offer->Id))
           stock.SpecialOffers.push_back(std::make_shared<Offer>(*std::move(offer)));
     }},
    {"UpdateArenaPack", "tourPack",
     [](ShopStock& stock, const json::Value& entry) {
       // Without an entry the present offer stays; it may come from AddArenaOffer. A new one
       // replaces it, so there is at most one after either call.
       if (entry.IsNull()) return;
       auto offer = TryParse("ArenaOffer", entry, [&](const json::Value& entry) {
         return Offer::ReadArena(entry, *stock._sources.tours);
       });
       if (offer) stock.ArenaOffers = {std::make_shared<Offer>(*std::move(offer))};
     }},
    {"UpdateSkinPacks", "skinPacks", &Section::ReadPacks<&ShopStock::Skins>},
    {"UpdateConsumables", "consumablePacks", &Section::ReadPacks<&ShopStock::Consumables>},
    {"UpdateShopExpiration", "itemPacksValidUntil",
     [](ShopStock& stock, const json::Value& date) {
       stock.ExpirationTime = foundation::ParseStringDate(json::ToText(date)).UnixSeconds();
     }},
    {"UpdateGemsConversion", "",
     [](ShopStock& stock, const json::Value& store) { stock.UpdateGemsConversion(store); }},
    {"UpdateSelectedSkins", "shopSkinsPacks",
     [](ShopStock& stock, const json::Value& ids) { stock.UpdateSelectedSkins(ids); }},
    {"UpdateGemsPrice", "", [](ShopStock& stock, const json::Value&) { stock.UpdateGemsPrice(); }},
    {"UpdateGemUpsellPack", "gemUpsellPack",
     [](ShopStock& stock, const json::Value& entry) {
       // Tells two cases apart. A null entry is read as a null pointer, which clears GemUpsell; an
       // unreadable entry gives nullopt and leaves the former pack.
       const auto upsell = TryParse("GemUpsellData", entry, [](const json::Value& entry) {
         if (entry.IsNull()) return std::shared_ptr<const GemUpsellData>();
         return std::make_shared<const GemUpsellData>(
             std::make_shared<PurchasePackData>(PurchasePackData::Read(entry["packInfo"])),
             json::ToText(entry["validUntil"]));
       });
       if (upsell) stock.GemUpsell = *upsell;
     }},
    {"UpdateBoosters", "boosterPacks", &Section::ReadPacks<&ShopStock::Boosters>},
    {"UpdateDynamicRewardOfferPacks", "dynamicRewardOffersPacks",
     [](ShopStock& stock, const json::Value& entries) {
       stock.MergeRemoteOffers(stock.DynamicRewardOffers, entries);
     }},
    {"UpdateTicketPacks", "ticketPacks", &Section::ReadPacks<&ShopStock::Tickets>},
    {"UpdateGemPriceFactorByRarity", "purchaseAnyCardWithGemPricePolicy",
     [](ShopStock& stock, const json::Value& policy) {
       // An empty object stands in for a missing policy. It yields no factors, so no card can be
       // bought this way until a policy arrives.
       stock.MissingCards = MissingCardPrices::Read(policy.IsNull() ? json::Object() : policy);
     }},
};

// The empty key marks sections that read the whole store, so it is no name that a caller can ask
// for.
bool ShopStock::HasSection(std::string_view key) {
  return !key.empty() && std::ranges::find(kSections, key, &Section::key) != std::end(kSections);
}

void ShopStock::Update(const json::Value& store) {
  if (store.IsNull()) return;
  // The try block is inside the loop, so that a failed section doesn't stop those after it. They
  // then work with what the failed one left, such as the packs of the previous update.
  for (const Section& section : kSections) try {
      section.read(*this, section.key.empty() ? store : store[section.key]);
    } catch (const core::Error& error) {
      Logger::LogError(error, "Skipping shop section '{0}' after an error during refresh", {section.name});
      ObservabilityToolsWrapper::RecordException(error, {{"shopSection", section.name}});
    }
}

// A known offer keeps its object, and with it the pointers that others hold; just its count can
// rise. If 2 purchases are known here and the store still says 1, it stays at 2. Offers that the
// entries don't mention remain in the list.
void ShopStock::MergeRemoteOffers(Offers& offers, const json::Value& entries) const {
  for (const json::Value& entry : ListOf(entries)) {
    auto offer = TryParseRemote(entry);
    if (!offer) continue;
    const std::shared_ptr<Offer>* known = FindOffer(offers, offer->Id);
    if (known)
      (*known)->PurchaseCount = std::max((*known)->PurchaseCount, offer->PurchaseCount);
    else
      known = &offers.emplace_back(std::make_shared<Offer>(*std::move(offer)));
    // Known offers are checked again as well, as the player may have gained skins since the last
    // merge.
    StripPlayerSkins(**known);
  }
  Sort(offers);
}

// Sorts by priority, then by the time left.
void ShopStock::Sort(Offers& offers) const {
  std::ranges::stable_sort(offers, {}, [&](const auto& offer) {
    // The minus sign puts high priorities first. It is applied in 64 bits, since the lowest
    // int32_t has no positive counterpart. Offers that tie in both values keep their order.
    return std::pair(-int64_t{offer->Metadata.Priority}, offer->RemainingTime(*_sources.clock));
  });
}

// Removes the skins that the player owns from the offer's reward, and returns whether there were
// any.
bool ShopStock::StripPlayerSkins(Offer& offer) const {
  if (std::ranges::none_of(offer.Reward().Skins, _sources.isOwnedSkin)) return false;
  // Packs are shared and const, so the change goes into a copy. Holders of the former pack still
  // see all its skins.
  const auto pack = std::make_shared<PurchasePackData>(*offer.Pack);
  std::erase_if(pack->Reward.Skins, _sources.isOwnedSkin);
  offer.Pack = pack;
  return true;
}

bool ShopStock::StripPlayerSkins() {
  bool isAnyChanged = false;
  for (const Offers* offers : {&RemoteOffers, &DynamicRewardOffers})
    for (const auto& offer : *offers) isAnyChanged |= StripPlayerSkins(*offer);
  return isAnyChanged;
}

std::shared_ptr<Offer> ShopStock::ReadRemoteOffer(const json::Value& data) const {
  // Anything but an object is passed on as null, which avoids the InvalidCast that TryParse throws
  // outside its try block.
  auto offer = TryParseRemote(data.IsObject() ? data : json::Value());
  return offer ? std::make_shared<Offer>(*std::move(offer)) : nullptr;
}

// Expects a non-null offer. If the id is known, the list stays as it is; otherwise the offer goes
// to the end, without sorting.
bool ShopStock::AddRemoteOffer(std::shared_ptr<Offer> offer) {
  if (FindOffer(RemoteOffers, offer->Id)) return false;
  RemoteOffers.push_back(std::move(offer));
  return true;
}

void ShopStock::AddCharacterUnlockedPacks(const json::Value& answer) {
  const json::Value entry = answer["characterUnlockedPack"];
  if (entry.IsNull()) return;
  if (auto offer = ReadRemoteOffer(entry)) {
    RemoteOffers.push_back(std::move(offer));
    Sort(RemoteOffers);
  }
}

void ShopStock::AddArenaOffer(const match::MatchEndArenaOfferMessage& message) {
  // The null value only satisfies TryParse, as the data come from the message. In the log, such an
  // offer has the id "unknown".
  auto offer = TryParse("ArenaOffer", json::Value(),
                        [&](const json::Value&) { return Offer::ReadArena(message, *_sources.tours); });
  if (offer) ArenaOffers = {std::make_shared<Offer>(*std::move(offer))};
}

// Picks packs from Skins, which must be loaded by then, and shares them instead of copying. Ids
// without a pack are logged and left out, and a repeated id has no further effect.
void ShopStock::UpdateSelectedSkins(const json::Value& ids) {
  ShopPacks selected;
  for (const json::Value& id : ListOf(ids)) {
    const auto pack = Skins.find(id.Text());
    if (pack == Skins.end())
      Logger::LogError("We have a selected skin pack for a non existent skin purchase pack.");
    else
      selected.insert_or_assign(pack->first, pack->second);
  }
  SelectedSkins = std::move(selected);
}

// If the store names no rate, this uses the worst one among the packs of the last tour.
void ShopStock::UpdateGemsConversion(const json::Value& store) {
  if (const json::Value* rate = store.Find("goldPerGem")) {
    // The throw leaves CoinsPerGem at its former value.
    if (rate->GetKind() != json::Kind::Real) throw core::InvalidCast("goldPerGem is no decimal fraction");
    CoinsPerGem = rate->Real();
    return;
  }
  // Each tour overwrites the rate of the one before, so the last one counts. If it sells 1000
  // coins for 10 gems and 2400 for 20, the rates are 100 and 120, and CoinsPerGem becomes 100.
  for (const auto& [tour, packs] : Coins) {
    if (packs.empty()) throw core::InvalidOperation(tour + " has no packs of coins");
    double lowest = std::numeric_limits<double>::infinity();
    for (const auto& [id, pack] : packs)
      lowest = std::min(lowest, double{1} * pack->Reward.SoftCurrency / pack->BuyInfo.HardCurrency);
    CoinsPerGem = lowest;
  }
}

// Takes the rate of the pack with the lowest price as the usual one, not the best rate. With 100
// gems at 2 and 600 at 10, GemsPerPrice is 50. Without gem packs it is 0.
void ShopStock::UpdateGemsPrice() {
  float bestPrice = std::numeric_limits<float>::max(), gemsPerPrice = 0;
  for (const auto& [id, pack] : Gems) {
    const float price = _sources.products->Skus().at(pack->BuyInfo.Sku).Price;
    if (price >= bestPrice) continue;
    bestPrice = price;
    gemsPerPrice = static_cast<float>(pack->Reward.HardCurrency) / price;
  }
  GemsPerPrice = gemsPerPrice;
}

// Uses the rate of the pack that costs the fewest gems among those with enough coins. If 1000
// coins cost 250 gems, 800 coins cost 200. For an unknown tour, or if no pack is large enough, a
// coin costs one gem.
int32_t ShopStock::GetSoftCurrencyCost(std::string_view tourId, int32_t coins) const {
  const PurchasePackData* cheapest = nullptr;
  if (const auto tour = Coins.find(tourId); tour != Coins.end())
    for (const auto& [id, pack] : tour->second)
      if (pack->Reward.SoftCurrency >= coins &&
          (!cheapest || pack->BuyInfo.HardCurrency < cheapest->BuyInfo.HardCurrency))
        cheapest = pack.get();
  const float rate = cheapest ? static_cast<float>(cheapest->BuyInfo.HardCurrency) /
                                    static_cast<float>(cheapest->Reward.SoftCurrency)
                              : 1;
  return core::FloorToInt32(rate * static_cast<float>(coins));
}

// Measures against CoinsPerGem, so the result is negative for a pack with fewer coins per gem than
// that rate.
int32_t ShopStock::GetCoinsDiscountPercent(int32_t coins, int32_t gemsPrice) const {
  return GetPercent(static_cast<float>(coins), static_cast<float>(gemsPrice),
                    static_cast<float>(CoinsPerGem));
}

int32_t ShopStock::GetGemsDiscountPercent(int32_t gems, std::string_view sku) const {
  return GetGemsDiscountPercent(gems, _sources.products->Skus().at(sku).Price);
}

// Needs the GemsPerPrice that UpdateGemsPrice sets. At a usual 50, a pack of 750 gems at 10 gives
// 75 per price and thus 33 per cent off.
int32_t ShopStock::GetGemsDiscountPercent(int32_t gems, float price) const {
  return GetPercent(static_cast<float>(gems), price, GemsPerPrice);
}

// The same pack counts as 50 per cent more gems here, since the base is the usual amount.
int32_t ShopStock::GetGemsFreeDiscountPercent(int32_t gems, std::string_view sku) const {
  return GetFreePercent(static_cast<float>(gems), _sources.products->Skus().at(sku).Price, GemsPerPrice);
}

}  // namespace metagame
