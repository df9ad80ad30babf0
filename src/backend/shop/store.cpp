#include "backend/shop/store.h"

#include "backend/draw.h"
#include "backend/events/daily_quests.h"
#include "backend/events/minigames.h"
#include "backend/events/prize_wheels.h"
#include "backend/events/season_track.h"
#include "backend/inventory.h"
#include "backend/refusal.h"
#include "backend/shop/ad_videos.h"
#include "backend/shop/champion_badges.h"
#include "backend/shop/offers.h"
#include "backend/shop/piggy_banks.h"
#include "backend/shop/sold_goods.h"
#include "configuration/remote_configuration.h"
#include "engine/core/fields.h"
#include "foundation/time/date_extensions.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/matches/after_match.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/minigames/free_kick.h"
#include "metagame/model/shop/metagame_piggy_bank_config.h"
#include "metagame/model/shop/rolling_offer.h"
#include "protos/match_ended.pb.h"

namespace backend {

using foundation::TarrowCodes;
using metagame::ItemRarity;
using metagame::kOneTimeOfferSeconds;
using metagame::PlayerStoreDeal;

namespace {

constexpr int64_t kDay = 86400;

std::string PackIdOf(const json::Value& entry) { return json::ToText(entry["packInfo"]["packId"]); }
std::string OfferIdOf(const json::Value& entry) { return json::ToText(entry["id"]); }

Purchases DealsOf(Player& player) { return {player, "deals"}; }
Purchases OffersOf(Player& player) { return {player, "offers"}; }

Purchases MilestonesOf(Player& player, const std::string& rollingOfferId) {
  return {player, "rolling/" + rollingOfferId};
}

json::Value Joined(const json::Value& list, const json::Value& more) {
  json::Value joined = list.IsNull() ? json::Array() : list;
  if (joined.IsArray() && more.IsArray())
    for (const json::Value& item : more.Items()) joined.Add(item);
  return joined;
}

const json::Value* FindById(const json::Value& list, const std::string& id) {
  if (!list.IsArray()) return nullptr;
  const auto found = std::ranges::find(list.Items(), id, &OfferIdOf);
  return found == list.Items().end() ? nullptr : &*found;
}

// Also true if the offer's date can't be read, as games don't show such offers.
bool HasEnded(const json::Value& offer, int64_t time) {
  const std::string until = json::ToText(offer["validUntil"]);
  return foundation::ParseStringDateWithDefault(until, core::DateTime::UnixEpoch).UnixSeconds() <= time;
}

// Returns the offers that were made for this player alone and still run.
json::Value OwnOffers(const Services& services, const Player& player) {
  json::Value running = json::Array();
  if (const json::Value known = player.data["contextualOffers"]; known.IsArray())
    for (const json::Value& offer : known.Items())
      if (!HasEnded(offer, services.clock.Now())) running.Add(offer);
  return running;
}

// Returns the rarity if a deal sells a random card, or an empty text if it names the card.
std::string_view DrawnRarity(const json::Value& deal) {
  const json::Value wanted = deal["packInfo"]["reward"]["items"];
  if (!wanted.IsObject()) return {};
  for (const auto& [id, quantity] : wanted.Members())
    if (const auto rarity = metagame::MetagameItemRarityExtensions::GetRarity(id);
        rarity != ItemRarity::UNKNOWN)
      return metagame::MetagameItemRarityExtensions::GetStringId(rarity);
  return {};
}

// Returns the cards that today's deals with random cards sell, by pack id. Each day brings new cards, and
// resets how often the deals were bought. `tolerance`: for how many seconds the former day's cards still count.
json::Value CardsOfTheDay(Services& services, Player& player, const json::Value& store, int64_t tolerance) {
  const int64_t now = services.clock.Now();
  const json::Value today = player.data["deals"], validUntil = store["itemPacksValidUntil"];
  const bool isToday = !today.IsNull() && now < today.At("until").Int() + tolerance;
  int64_t until = isToday               ? today.At("until").Int()
                  : validUntil.IsText() ? foundation::SecondsSinceStringDate(validUntil.Text())
                                        : 0;
  if (!isToday && until <= now) until = (now / kDay + 1) * kDay;
  json::Value cards = isToday ? today.At("cards") : json::Object();
  std::set<std::string> taken;
  for (const auto& [deal, card] : cards.Members()) taken.insert(json::ToText(card));
  const Inventory inventory(player, services);
  const json::Value deals = store["itemPacks"];
  bool isNew = !isToday;
  for (const json::Value& deal : deals.IsArray() ? deals.Items() : std::span<const json::Value>()) {
    const std::string_view rarity = DrawnRarity(deal);
    if (rarity.empty() || cards.Contains(PackIdOf(deal))) continue;
    auto known = CardsInBags(services, metagame::MetagameItemRarityExtensions::GetRarity(rarity),
                             ShopTour(services, player));
    std::erase_if(known, [&](const metagame::ItemConfig* card) { return taken.contains(card->Id); });
    RemoveUnlessAll(known, [&](const auto* card) { return inventory.HasAtHighestLevel(*card); });
    if (known.empty()) continue;
    const std::string& card = known[services.random.Next() % known.size()]->Id;
    taken.insert(card);
    cards.Set(PackIdOf(deal), card);
    isNew = true;
  }
  if (isNew) {
    json::Value chosen = isToday ? today : json::Object();
    chosen.Set("until", until);
    chosen.Set("cards", cards);
    player.data.Set("deals", chosen);
  }
  if (!isToday) DealsOf(player).Forget();
  return cards;
}

json::Value WithCards(const json::Value& deals, const json::Value& cards) {
  if (!deals.IsArray()) return deals;
  json::Value named = json::Array();
  for (json::Value deal : deals.Items()) {
    const std::string_view rarity = DrawnRarity(deal);
    if (!rarity.empty()) {
      const json::Value* card = cards.Find(PackIdOf(deal));
      if (!card) continue;  // the player's tour has no card left for this deal
      json::Value pack = deal["packInfo"], reward = pack["reward"], items = json::Object();
      const json::Value wanted = reward["items"];
      for (const auto& [id, quantity] : wanted.Members())
        items.Set(id == rarity ? json::ToText(*card) : id, quantity);
      reward.Set("items", items);
      pack.Set("reward", reward);
      deal.Set("packInfo", pack);
    }
    named.Add(deal);
  }
  return named;
}

// Returns the packs of racket strings at their discount prices, without those that have none. If the discount
// is off, nothing changes.
json::Value AtDiscount(const json::Value& packs, const configuration::StringProgressiveDiscount& discount) {
  if (!discount.Enabled || !packs.IsArray()) return packs;
  json::Value priced = json::Array();
  for (json::Value entry : packs.Items()) {
    const auto price = discount.HardCurrencyByPack.find(PackIdOf(entry));
    if (price == discount.HardCurrencyByPack.end()) continue;
    json::Value pack = entry["packInfo"], cost = pack["buyInfo"];
    cost.Set("hardCurrency", price->second);
    pack.Set("buyInfo", cost);
    entry.Set("packInfo", pack);
    priced.Add(entry);
  }
  return priced;
}

// Members of the store document that aren't stock: offers that players get one by one.
constexpr std::string_view kOwnOffers[] = {
    "tourPacks",        "rollingOffers", "contextualOffers", "characterUnlockedPacks",
    "doubleDefeatPack", "outfitPrices",  "popupPacks"};

// Puts all outfits up for sale at the price of their tier. The shop shows a few that the player lacks, chosen
// anew each day.
void AddOutfits(Services& services, Player& player, const json::Value& prices, json::Value& store) {
  constexpr size_t shown = 3;
  const Inventory inventory(player, services);
  json::Value packs = json::Array();
  std::vector<std::string> missing;
  for (const auto& [id, skin] : services.documents.Configs().SkinsConfig->GetConfigs()) {
    const json::Value& price = prices[std::to_string(skin.SkinTier)];
    if (price.IsNull() || !skin.IsForEverybody()) continue;
    const std::string pack = "outfit_" + id;
    packs.Add(json::Object(
        {{"packInfo", json::Object({{"packId", pack},
                                    {"buyInfo", json::Object({{"hardCurrency", price}})},
                                    {"reward", json::Object({{"skins", json::Array({id})}})}})}}));
    if (!inventory.skins.contains(id)) missing.push_back(pack);
  }
  json::Value today = player.data["deals"];
  if (!today.Contains("outfits")) {
    json::Value chosen = json::Array();
    for (size_t i = 0; i < shown && !missing.empty(); ++i) {
      const auto drawn = missing.begin() + ptrdiff_t(services.random.Next() % missing.size());
      chosen.Add(*drawn);
      missing.erase(drawn);
    }
    today.Set("outfits", chosen);
    player.data.Set("deals", today);
  }
  store.Set("skinPacks", Joined(store["skinPacks"], packs));
  store.Set("shopSkinsPacks", Joined(store["shopSkinsPacks"], today["outfits"]));
}

}  // namespace

json::Value Purchases::All() const {
  const json::Value purchases = _player.data["purchases"][_kind];
  return purchases.IsObject() ? purchases : json::Object();
}

int64_t Purchases::Of(std::string_view id) const {
  const json::Value count = All()[id];
  return count.IsNull() ? 0 : count.Int();
}

void Purchases::Set(std::string_view id, int64_t count) {
  json::Value purchases = _player.data["purchases"], all = All();
  if (!purchases.IsObject()) purchases = json::Object();
  all.Set(id, count);
  purchases.Set(_kind, all);
  _player.data.Set("purchases", purchases);
}

void Purchases::Forget() {
  json::Value purchases = _player.data["purchases"];
  if (!purchases.Contains(_kind)) return;
  purchases.Remove(_kind);
  _player.data.Set("purchases", purchases);
}

json::Value Purchases::Count(const json::Value& entries,
                             std::string (*idOf)(const json::Value& entry)) const {
  if (!entries.IsArray()) return entries;
  json::Value counted = json::Array();
  for (json::Value entry : entries.Items()) {
    if (const int64_t count = entry.IsObject() ? Of(idOf(entry)) : 0) entry.Set("purchaseCount", count);
    counted.Add(entry);
  }
  return counted;
}

int64_t TimesBought(Player& player, const std::string& packId) { return OffersOf(player).Of(packId); }

bool IsStoreSection(std::string_view name) {
  return name == "goldPerGem" || metagame::ShopStock::HasSection(name) ||
         std::ranges::count(kOwnOffers, name);
}

std::vector<std::string> StringPacksWithoutPrice(const Services& services) {
  const auto& discount = services.documents.Settings().StringProgressiveDiscount;
  std::vector<std::string> ids;
  const json::Value packs = services.documents.Content("store")["consumablePacks"];
  if (!discount.Enabled || !packs.IsArray()) return ids;
  for (const json::Value& pack : packs.Items())
    if (!discount.HardCurrencyByPack.contains(PackIdOf(pack))) ids.push_back(PackIdOf(pack));
  return ids;
}

json::Value StoreFor(Services& services, Player& player, int64_t tolerance) {
  json::Value store = services.documents.Content("store");
  const std::string& tour = ShopTour(services, player);
  store.Set("tourPack", store["tourPacks"][tour]);
  store.Set("goldPerGem", CoinsPerGem(services, tour));
  const json::Value outfitPrices = store["outfitPrices"];
  for (const std::string_view key : kOwnOffers) store.Remove(key);
  for (const char* key :
       {"specialPacks", "segmentedPacks", "dynamicRewardOffersPacks", "tourPack", "gemUpsellPack"})
    if (store.Contains(key)) store.Set(key, OffersFor(services, player, store[key]));
  store.Set("consumablePacks",
            AtDiscount(store["consumablePacks"], services.documents.Settings().StringProgressiveDiscount));
  store = WithTimes(store, services.clock);
  // A client that still gets the ended offer would reload the shop over and over.
  if (const json::Value until = store["gemUpsellPack"]["validUntil"];
      until.IsText() && foundation::SecondsSinceStringDate(until.Text()) <= services.clock.Now())
    store.Remove("gemUpsellPack");
  const json::Value cards = CardsOfTheDay(services, player, store, tolerance);
  store.Set("itemPacksValidUntil", Clock::ToText(player.data["deals"].At("until").Int()));
  store.Set("itemPacks", WithCards(DealsOf(player).Count(store["itemPacks"], &PackIdOf), cards));
  AddOutfits(services, player, outfitPrices, store);

  const Purchases offers = OffersOf(player);
  store.Set("segmentedPacks",
            offers.Count(Joined(store["segmentedPacks"], OwnOffers(services, player)), &OfferIdOf));
  store.Set("dynamicRewardOffersPacks", offers.Count(store["dynamicRewardOffersPacks"], &OfferIdOf));
  // Each special pack can be bought once, but clients forget purchases when the game restarts.
  if (const json::Value special = store["specialPacks"]; special.IsArray()) {
    json::Value left = json::Array();
    for (const json::Value& offer : special.Items())
      if (!offers.Of(PackIdOf(offer))) left.Add(offer);
    store.Set("specialPacks", left);
  }
  for (const char* key : {"tourPack", "gemUpsellPack"})
    if (offers.Of(PackIdOf(store[key]))) store.Remove(key);
  return store;
}

json::Value RollingOffersFor(Services& services, Player& player) {
  const json::Value chains = services.documents.Content("store")["rollingOffers"];
  const auto now = core::DateTime::FromUnixSeconds(services.clock.Now());
  json::Value offers = json::Array();
  if (!chains.IsArray()) return offers;
  for (const json::Value& chain : chains.Items()) {
    if (!chain.IsObject() || foundation::ParseStringDateWithDefault(json::ToText(chain["start"]), now) > now)
      continue;
    json::Value offer = WithTimes(OffersFor(services, player, chain, "end"), services.clock);
    offer.Set("milestones", MilestonesOf(player, OfferIdOf(offer)).Count(offer["milestones"], &OfferIdOf));
    offers.Add(std::move(offer));
  }
  return offers;
}

json::Value AddOffer(Services& services, Player& player, const std::string& id, const json::Value& offer) {
  json::Value made = WithTimes(offer, services.clock), offers = json::Array({});
  made.Set("id", id);
  made.Set("packInfo", WithCoinsOfTour(services, ShopTour(services, player), made["packInfo"]));
  if (const json::Value known = player.data["contextualOffers"]; known.IsArray())
    for (const json::Value& other : known.Items()) {
      if (HasEnded(other, services.clock.Now())) {
        // An ended offer's payment may still come. It finds the new offer instead if that has the same pack.
        const bool isForMoney = !other["packInfo"]["buyInfo"]["productSku"].IsNull();
        if (isForMoney && !HasEnded(other, services.clock.Now() - 28 * kDay) &&
            PackIdOf(other) != PackIdOf(made))
          offers.Add(other);
        continue;
      }
      // A player has one offer per `model` at a time, even if the client gives the new one another id.
      const bool isSame = !made["model"].IsNull() && other["model"] == made["model"];
      if (isSame) return OffersOf(player).Count(json::Array({other}), &OfferIdOf)[0];
      if (OfferIdOf(other) != id) offers.Add(other);
    }
  offers.Add(made);
  player.data.Set("contextualOffers", offers);
  return OffersOf(player).Count(json::Array({made}), &OfferIdOf)[0];
}

protos::PurchasePack OfferAfterDefeat(Services& services, Player& player, const std::string& tourId) {
  protos::PurchasePack offer;
  const json::Value prices = services.documents.Content("store")["doubleDefeatPack"];
  const json::Value gems = prices["hardCurrency"][tourId];
  if (player.data.At("lossStreak").Int() % 2 || gems.IsNull()) return offer;
  constexpr int64_t minute = 60;  // for the time until the player sees the offer
  const metagame::TourConfig& tour = services.documents.Configs().TourConfig->GetTourById(tourId);
  const int64_t coins = prices.At("entryFees").Int() * tour.EntryFee;
  offer.set_packid("double_defeat");
  offer.set_metadata(json::Write(json::Object({{"TourId", tourId}})));
  offer.mutable_buyinfo()->set_hardcurrency(static_cast<int32_t>(gems.Int()));
  offer.mutable_reward()->set_softcurrency(static_cast<int32_t>(coins));
  player.data.Set("temporaryPack",
                  json::Object({{"id", offer.packid()},
                                {"buyInfo", json::Object({{"hardCurrency", gems}})},
                                {"reward", json::Object({{"softCurrency", coins}})},
                                {"until", services.clock.Now() + kOneTimeOfferSeconds + minute}}));
  return offer;
}

Purchase::Purchase(Services& services, Player& player)
    : _services(services),
      _player(player),
      _wallet(player),
      _stock({.tours = services.documents.Configs().TourConfig,
              .products = services.documents.Configs().ShopConfig,
              .clock = std::shared_ptr<const foundation::IClock>(std::shared_ptr<void>(), &services.clock),
              .isOwnedSkin = [](const std::string&) { return false; }}) {
  // Players who buy a deal at midnight get the card that their game still shows.
  constexpr int64_t seconds = 5;
  _stock.Update(StoreFor(services, player, seconds));
}

json::Value Purchase::Answer(json::Value answer) const {
  if (!_boosters.Items().empty()) answer.Set("boostersReward", _boosters);
  return answer;
}

void Purchase::Give(const metagame::PackReward& reward) {
  const json::Value boosters = BoostersReward(_services, _wallet.Grant(_services, reward, "purchase"));
  for (const json::Value& booster : boosters.Items()) _boosters.Add(booster);
}

const metagame::PurchasePackData& Purchase::FindPack(const std::string& id) const {
  const std::string& tour = ShopTour(_services, _player);
  for (const auto* tours : {&_stock.Coins, &_stock.Bags})
    if (const auto packs = tours->find(tour); packs != tours->end())
      if (const auto pack = packs->second.find(id); pack != packs->second.end()) return *pack->second;
  for (const metagame::ShopPacks* packs :
       {&_stock.Skins, &_stock.Consumables, &_stock.Boosters, &_stock.Tickets, &_stock.BullseyeTickets})
    if (const auto pack = packs->find(id); pack != packs->end()) return *pack->second;
  throw Refusal(TarrowCodes::NotFound, "there is no such pack");
}

void Purchase::RequireTour(const std::string& tourId) const {
  if (!_wallet.HasReached(tourId, _services))
    throw Refusal(TarrowCodes::Forbidden, "it is sold from a higher tour on");
}

void Purchase::BuyPack(const std::string& id) {
  const auto deal = std::ranges::find(_stock.Items, id, &PlayerStoreDeal::PackId);
  if (deal == _stock.Items.end()) {
    const metagame::PurchasePackData& pack = FindPack(id);
    RequireTour(pack.MinTour);
    const Inventory inventory(_player, _services);
    const std::vector<std::string>& skins = pack.Reward.Skins;
    if (!skins.empty() &&
        std::ranges::all_of(skins, [&](const std::string& skin) { return inventory.skins.contains(skin); }))
      throw Refusal(TarrowCodes::Forbidden, "the player has this outfit");
    _wallet.Pay(pack.BuyInfo, false, _services);
    Give(pack.Reward);
    return;
  }
  RequireTour(deal->MinTour);
  if (!deal->IsAvailable()) throw Refusal(TarrowCodes::Forbidden, "the player has bought all of it");
  if (deal->IsAdPack) AdVideos(_player, _services).RedeemPack();
  const metagame::PackReward goods = deal->Goods();
  const metagame::BagItemPrize card = goods.ItemReward();
  const bool isOwned = Inventory(_player, _services).items.contains(card.Id);
  _wallet.Pay("hardCurrency", deal->ItemCost(isOwned));
  Give(goods);
  DealsOf(_player).Set(id, deal->UpdateBoughtItem().PurchaseCount);
  const metagame::ItemConfigCollection& cards = *_services.documents.Configs().ItemsConfig;
  const bool isCard = cards.HasItem(card.Id) && !cards.GetItemConfig(card.Id).IsString();
  DailyQuests(_player, _services).Count({{"BuyItems"}, {"CollectCards", "", isCard ? card.Quantity : 0}});
}

metagame::PackReward Purchase::BuyOffer(const std::string& id, bool useGems) {
  for (const metagame::Offers* offers :
       {&_stock.RemoteOffers, &_stock.DynamicRewardOffers, &_stock.SpecialOffers, &_stock.ArenaOffers})
    for (const auto& offer : *offers) {
      if (offer->Id != id) continue;
      if (!offer->CanPurchase(_services.clock)) throw Refusal(TarrowCodes::Forbidden, "the offer has ended");
      _wallet.Pay(offer->Pack->BuyInfo, useGems, _services);
      Give(offer->Reward());
      OffersOf(_player).Set(id, offer->PurchaseCount + 1);
      return offer->Reward();
    }
  throw Refusal(TarrowCodes::NotFound, "there is no such offer");
}

json::Value Purchase::BuyTemporaryPack(const std::string& id) {
  const json::Value pack = _player.data["temporaryPack"];
  if (pack.IsNull() || OfferIdOf(pack) != id) throw Refusal(TarrowCodes::NotFound, "there is no such offer");
  if (const json::Value& until = pack["until"]; !until.IsNumber() || until.Int() < _services.clock.Now())
    throw Refusal(TarrowCodes::NotFound, "the offer has ended");
  _wallet.Pay(json::Read<metagame::BuyInfo>(pack["buyInfo"]), false, _services);
  Give(json::Read<metagame::PackReward>(pack["reward"]));
  _player.data.Remove("temporaryPack");
  return pack;
}

void Purchase::BuyMilestone(const std::string& rollingOfferId, const std::string& milestoneId) {
  const json::Value offers = RollingOffersFor(_services, _player);
  const json::Value* const found = FindById(offers, rollingOfferId);
  if (!found) throw Refusal(TarrowCodes::NotFound, "there is no such offer");
  const metagame::RollingOffer offer(*found, _services.clock);
  if (offer.RemainingTime(_services.clock) == 0) throw Refusal(TarrowCodes::NotFound, "the offer has ended");
  const metagame::Offer* const current = offer.GetCurrentMilestone();
  if (!current || current->Id != milestoneId)
    throw Refusal(TarrowCodes::Forbidden, "another milestone comes first");
  _wallet.Pay(current->Pack->BuyInfo, false, _services);
  Give(current->Reward());
  MilestonesOf(_player, rollingOfferId).Set(milestoneId, current->PurchaseCount + 1);
}

// Gives what a pack holds, and returns it. A coins piggy bank or champion badge gives what it has gathered by
// now.
json::Value Purchase::GiveGoods(const metagame::PurchasePackData& pack, const json::Value& reward) {
  if (pack.Id == _services.documents.Configs().CoinsPiggyBankConfig->PurchasePackUUID)
    return json::Object({{"softCurrency", ClaimCoinsPiggyBank(_services, _player)}});
  if (FindPackEntry(_services.documents.Content("store")["championBadgePacks"], pack.Id)) {
    const int64_t gems = _wallet.Balance("hardCurrency");
    ChampionBadges(_services, _player).Claim(pack.BuyInfo.Sku);
    return json::Object({{"hardCurrency", _wallet.Balance("hardCurrency") - gems}});
  }
  Give(pack.Reward);
  return reward;
}

// Gives what is sold without a pack of the store: piggy banks, the free kicks' pass and wheel tickets. Returns
// nullopt for any other order.
static std::optional<json::Value> ClaimWithoutPack(Services& services, Player& player, const Order& order) {
  if (order.packType == metagame::MetagamePiggyBankConfig::BagType)
    return ClaimPiggyBank(services, player, order.sku);
  if (order.packType == metagame::FreeKickPassDto::PackType) {
    Minigame(services, player, "free_kick").UnlockPass(order.sku, order.packId);
    return json::Object();
  }
  if (const auto spin = metagame::WheelTicketOrder::FromPackType(order.packType)) {
    PrizeWheels(services, player).AddPremiumTicket(spin->TicketID, order.sku);
    return json::Object();
  }
  return std::nullopt;
}

// Begins a subscription, or prolongs the one that still runs.
static void ExtendPremium(Services& services, Player& player, int64_t days, const json::Value& type) {
  const json::Value premium = player.data["premium"];
  const bool runs = Wallet(player).HasPremium(services.clock);
  const int64_t now = services.clock.Now();
  const int64_t from = runs ? foundation::SecondsSinceStringDateWithMillis(premium.At("endsAt").Text()) : now;
  player.data.Set("premium", json::Object({{"startsAt", runs ? premium.At("startsAt") : Clock::ToText(now)},
                                           {"endsAt", Clock::ToText(from + days * kDay)},
                                           {"type", type}}));
  SeasonTrack(player, services).Save();  // keeps what the pass unlocks, even on the season's last day
}

// Counts a pack towards its supply, as an offer and as a milestone of each rolling offer that has it.
static void CountPurchase(Player& player, const json::Value& sold, const std::string& packId,
                          const json::Value& rollingOffers) {
  const auto count = [](Purchases purchases, const std::string& id) {
    purchases.Set(id, purchases.Of(id) + 1);
  };
  const bool isOffer = !sold["validUntil"].IsNull() && !sold["id"].IsNull();
  count(OffersOf(player), isOffer ? OfferIdOf(sold) : packId);
  if (!rollingOffers.IsArray()) return;
  for (const json::Value& chain : rollingOffers.Items())
    if (const json::Value* const step = FindPackEntry(chain, packId))
      count(MilestonesOf(player, OfferIdOf(chain)), OfferIdOf(*step));
}

json::Value Purchase::ClaimOrder(const Order& order) {
  _wallet.Claim("order/" + order.transactionId);
  const Documents::Reading shown(_services.documents, DocumentsForOrder(_services, order));
  const auto& products = _services.documents.Configs().ShopConfig->Skus();
  const auto product = products.find(order.sku);
  const bool isFree = product != products.end() && product->second.FreeTrial();
  if (!isFree) _player.data.Set("payer", true);
  if (auto goods = ClaimWithoutPack(_services, _player, order)) return *std::move(goods);

  const json::Value store = _services.documents.Content("store"),
                    ownOffers = _player.data["contextualOffers"];
  const json::Value* sold = FindPackEntry(ownOffers, order.packId);
  if (!sold) sold = FindPackEntry(store, order.packId);
  if (!sold) throw Refusal(TarrowCodes::NotFound, "there is no such pack");
  const auto pack = metagame::PurchasePackData::Read(sold->At("packInfo"));
  if (pack.BuyInfo.Sku.empty() || pack.BuyInfo.Sku != order.sku)
    throw Refusal(TarrowCodes::Forbidden, "something else was paid for");

  // The player has paid, so it doesn't matter whether an offer has ended or is sold out.
  const json::Value reward = GiveGoods(pack, sold->At("packInfo").At("reward"));
  if (const json::Value& days = pack.Metadata["premiumDays"]; !days.IsNull())
    ExtendPremium(_services, _player, days.Int(), pack.Metadata["premiumType"]);
  CountPurchase(_player, *sold, pack.Id, store["rollingOffers"]);
  return reward;
}

void Purchase::BuyMissingCards(const std::string& itemId) {
  const metagame::ItemConfigCollection& items = *_services.documents.Configs().ItemsConfig;
  if (!items.HasItem(itemId)) throw Refusal(TarrowCodes::NotFound, "there is no such card");
  const std::string id(items.ResolvePrimary(itemId));
  const Inventory inventory(_player, _services);
  const auto card = inventory.items.find(id);
  if (card == inventory.items.end())
    throw Refusal(TarrowCodes::Forbidden, "the player doesn't have this card");
  const metagame::MetagameItemInfo& info = items.GetItemConfig(id).MetagameInfo;
  const int32_t missing = metagame::GetMissingCopies(info, card->second.Level, card->second.CopiesOwned);
  const int32_t gems = _stock.MissingCards.GetTotalMissingCardsGemCostByRarity(missing, info.Rarity);
  if (gems == 0) throw Refusal(TarrowCodes::Forbidden, "no copies are missing, or they aren't for sale");
  _wallet.Pay("hardCurrency", gems);
  metagame::PackReward cards;
  cards.Items[id] = missing;
  Give(cards);
}

void UpgradeCard(Services& services, Player& player, const std::string& itemId, bool useGems) {
  const metagame::ItemConfigCollection& items = *services.documents.Configs().ItemsConfig;
  const std::string id(items.ResolvePrimary(itemId));
  Inventory inventory(player, services);
  const auto owned = inventory.items.find(id);
  if (owned == inventory.items.end()) throw Refusal(TarrowCodes::NotFound, "the player has no card " + id);
  metagame::PlayerItemInfo& card = owned->second;
  const metagame::MetagameItemInfo& info = items.GetItemConfig(id).MetagameInfo;
  if (!info.IsUpgradeAvailable(card.Level, card.CopiesOwned))
    throw Refusal(TarrowCodes::Forbidden, "the card can't be upgraded");
  const metagame::MetagameItemUpgradeInfo price = info.GetMetagameItemUpgradeInfo(card.Level);
  Wallet(player).Pay({.SoftCurrency = price.SoftCurrencyCost}, useGems, services);
  card.CopiesOwned -= price.Quantity;
  ++card.Level;
  inventory.Save();
  DailyQuests(player, services).Count({{"UpgradeItems"}});
}

}  // namespace backend
