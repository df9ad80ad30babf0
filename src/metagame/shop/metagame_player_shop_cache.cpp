/*
 * Answers questions about deals, packs and offers from one stock read from the back end's data,
 * and keeps track of purchases and unfinished store orders between updates. UpdateCache replaces
 * the stock but keeps higher local purchase counts for unchanged days; RefreshCache does the same
 * and also notifies observers. Pack queries filter and sort copies of the pointer lists, so the
 * stock keeps its own order. AvailableOffersWithHook gathers the offers for a place in the game,
 * and the methods for seen offers and popups build on it, so marking and checking cover the same
 * offers.
 */
#include "metagame/shop/metagame_player_shop_cache.h"

#include "configuration/volatile_preferences.h"
#include "engine/core/fields.h"
#include "engine/core/utf8.h"
#include "foundation/time/clock.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "platform/modules/logger.h"

namespace metagame {

namespace {

using Pack = MetagamePlayerShopCache::Pack;
using Packs = MetagamePlayerShopCache::Packs;

constexpr std::string_view PiggyBankLevelSeen = "HighestPiggyBankContextualOfferReceived";

template <class Predicate>
Packs Select(const ShopPacks& packs, Predicate matches) {
  Packs selected;
  for (const auto& [id, pack] : packs)
    if (matches(*pack)) selected.push_back(pack);
  return selected;
}

// Compares only the one prize that the given accessor returns, so other prizes in the same pack
// don't make it match.
Packs Holding(const ShopPacks& packs, BagItemPrize (PackReward::*first)() const, std::string_view id) {
  return Select(packs, [&](const PurchasePackData& pack) { return (pack.Reward.*first)().Id == id; });
}

// Sorts by the price in gems. Packs with equal prices keep their order from the stock, and those
// with a gem price of 0 come first.
Packs CheapestFirst(Packs packs) {
  std::ranges::stable_sort(packs, {}, [](const Pack& pack) { return pack->BuyInfo.HardCurrency; });
  return packs;
}

// If two packs are equally close, returns the later one.
Pack Closest(const ShopPacks& packs, int32_t PackReward::*amount, int32_t wanted) {
  Pack closest;
  const auto distance = [&](const Pack& pack) {
    // The difference of two 32-bit amounts may not fit into 32 bits, so it is computed in 64.
    return std::abs(int64_t{pack->Reward.*amount} - int64_t{wanted});
  };
  // For 200 wanted and packs of 100 and then 300, both distances are 100 and "<=" moves on to 300.
  // Without packs the result stays null.
  for (const auto& [id, pack] : packs)
    if (!closest || distance(pack) <= distance(closest)) closest = pack;
  return closest;
}

// Returns a copy, so changes to it don't reach the stock. If nothing matches, the result is a
// default deal rather than an error.
PlayerStoreDeal FirstDeal(const std::vector<PlayerStoreDeal>& deals,
                          bool (*matches)(const PlayerStoreDeal& deal)) {
  const auto found = std::ranges::find_if(deals, matches);
  return found == deals.end() ? PlayerStoreDeal() : *found;
}

}  // namespace

// Members are initialised in the order of their declaration, and _stock is built from _services,
// so _services must be declared first.
MetagamePlayerShopCache::MetagamePlayerShopCache(Services services)
    : _services(std::move(services)),
      _stock({.tours = _services.tours,
              .products = _services.products,
              .clock = _services.checks.clock,
              .isOwnedSkin = _services.checks.isOwnedSkin}) {
  // The inventory may be null. Then nothing here reacts when the player gains a skin.
  if (_services.inventory)
    _services.inventory->AddCacheObserverCallback<&MetagamePlayerShopCache::UpdateOfferSkins>(this);
}

void MetagamePlayerShopCache::UpdateCache(const json::Value& store) {
  // Copied before the update, which overwrites the deals and the expiration time that are compared
  // below.
  const auto known = _stock.Items;
  const int64_t until = _stock.ExpirationTime;
  _stock.Update(store);
  _documents = json::ToText(store["documents"]);
  // The same expiration time means the same set of deals, and each then keeps the higher count: 2
  // purchases known here and 1 in the answer leave 2. With a new expiration time the answer's
  // counts stand.
  if (_stock.ExpirationTime != until) return;  // these are another day's deals
  // The answer may be from before the back end heard of the latest purchases.
  for (PlayerStoreDeal& deal : _stock.Items)
    if (const auto same = std::ranges::find(known, deal.PackId, &PlayerStoreDeal::PackId);
        same != known.end())
      deal.PurchaseCount = std::max(deal.PurchaseCount, same->PurchaseCount);
}

void MetagamePlayerShopCache::RefreshCache(const json::Value& store) {
  UpdateCache(store);
  NotifyObservers();
}

void MetagamePlayerShopCache::UpdateOfferSkins(const IPlayerInventoryCacheReadonly&) {
  // StripPlayerSkins tells whether observers need to hear of it, so other inventory changes cause
  // no notification.
  if (_stock.StripPlayerSkins()) NotifyObservers();
}

const ShopPacks& MetagamePlayerShopCache::OfHighestTour(
    const core::OrderedMap<std::string, ShopPacks>& packs) const {
  // Gives the method something to refer to when the tour has no packs. In the other case the
  // reference points into the passed map and is valid only as long as that entry.
  static const ShopPacks none;
  const auto tour = packs.find(_services.player->HighestUnlockedTour().TourId);
  return tour == packs.end() ? none : tour->second;
}

// Filters a copy. Deals above the player's highest tour stay in the stock and appear here once
// that tour is reached.
std::vector<PlayerStoreDeal> MetagamePlayerShopCache::UnlockedShopItems() const {
  std::vector<PlayerStoreDeal> deals = _stock.Items;
  std::erase_if(deals, [&](const PlayerStoreDeal& deal) {
    return _services.tours->GetTourById(deal.MinTour) > _services.player->HighestUnlockedTour();
  });
  return deals;
}

// An ad pack can count as a gift too, so it is excluded here and left to DailyAdPack.
PlayerStoreDeal MetagamePlayerShopCache::FreeGift() const {
  return FirstDeal(_stock.Items, [](const PlayerStoreDeal& deal) { return deal.IsGift() && !deal.IsAdPack; });
}

PlayerStoreDeal MetagamePlayerShopCache::DailyAdPack() const {
  return FirstDeal(_stock.Items, [](const PlayerStoreDeal& deal) { return deal.IsAdPack; });
}

// Unlike FreeGift, this includes ad packs that are gifts, and it looks at whether the deal is
// still available.
bool MetagamePlayerShopCache::HasPendingGift() const {
  return std::ranges::any_of(_stock.Items,
                             [](const PlayerStoreDeal& deal) { return deal.IsGift() && deal.IsAvailable(); });
}

// The pointer leads into the stock's list, so don't keep it across an update of the cache.
const PlayerStoreDeal* MetagamePlayerShopCache::FindStoreItem(std::string_view packId) const {
  const auto deal = std::ranges::find(_stock.Items, packId, &PlayerStoreDeal::PackId);
  return deal == _stock.Items.end() ? nullptr : &*deal;
}

const PlayerStoreDeal& MetagamePlayerShopCache::GetStoreItem(std::string_view packId) const {
  const PlayerStoreDeal* deal = FindStoreItem(packId);
  if (!deal) throw core::OutOfRange("the shop has no deal " + std::string(packId));
  return *deal;
}

void MetagamePlayerShopCache::UpdateBoughtStoreItem(std::string_view packId) {
  // The deal belongs to this object, which isn't const here, so the const added by the lookup may
  // be cast away. An unknown id throws, as in GetStoreItem.
  const_cast<PlayerStoreDeal&>(GetStoreItem(packId)).UpdateBoughtItem();
}

Packs MetagamePlayerShopCache::GetBagPacks(std::string_view bagType) const {
  return CheapestFirst(Holding(ShopBags(), &PackReward::ChestReward, bagType));
}

Packs MetagamePlayerShopCache::GetConsumablePacks(std::string_view itemId) const {
  return CheapestFirst(Holding(_stock.Consumables, &PackReward::ItemReward, itemId));
}

Packs MetagamePlayerShopCache::GetBoosterPacks(std::string_view boosterId) const {
  return CheapestFirst(Holding(_stock.Boosters, &PackReward::BoosterReward, boosterId));
}

Packs MetagamePlayerShopCache::GetTicketPacks(std::string_view ticketId) const {
  return CheapestFirst(TicketsPacksByKind(ticketId));
}

Packs MetagamePlayerShopCache::TicketsPacksByKind(std::string_view kind) const {
  return Holding(_stock.Tickets, &PackReward::TicketReward, kind);
}

Packs MetagamePlayerShopCache::GetSkinPacks(std::string_view skinId) const {
  // Only the first skin of a pack counts: a pack with skins A and B is found for A but not for B.
  return CheapestFirst(Select(_stock.Skins, [&](const PurchasePackData& pack) {
    return !pack.Reward.Skins.empty() && pack.Reward.Skins.front() == skinId;
  }));
}

// Picks the packs whose base offer is the smallest that covers the wanted gems, or the largest
// there is if none does. Metadata without a readable "baseOfferValue" can't be handled here, so
// each of these packs needs one.
Packs MetagamePlayerShopCache::SelectGemsPlusPromotionOffers(int32_t gems) const {
  const auto baseOffer = [](const Pack& pack) {
    return json::Read<int32_t>(pack->Metadata.At("baseOfferValue"));
  };
  const auto tier = [](const Pack& pack) {
    const std::string name = core::utf8::ToLower(pack->NameKey);
    constexpr std::string_view tiers[] = {"low", "medium", "high"};
    // The position in the list is the sort key: 0 for low, 1 for medium, 2 for high. A name with
    // none of these words gets 3 and goes last.
    return std::ranges::find_if(tiers, [&](auto tier) { return name.find(tier) != name.npos; }) - tiers;
  };
  Packs packs = Select(_stock.GemsPlusPromotions, [](const PurchasePackData&) { return true; });
  int32_t smallest = INT32_MAX, largest = 0;
  for (const Pack& pack : packs) {
    const int32_t value = baseOffer(pack);
    largest = std::max(largest, value);
    if (value >= gems) smallest = std::min(smallest, value);
  }
  // With base offers of 100, 500 and 1000, 300 gems select 500. For 2000 gems, smallest is still
  // INT32_MAX, so the minimum falls back to 1000. Without packs this is 0 and the list stays
  // empty.
  const int32_t selected = std::min(smallest, largest);
  std::erase_if(packs, [&](const Pack& pack) { return baseOffer(pack) != selected; });
  std::ranges::stable_sort(packs, {}, tier);
  return packs;
}

Pack MetagamePlayerShopCache::GetCoinsPackIdClosestTo(int32_t coins) const {
  return Closest(ShopCoins(), &PackReward::SoftCurrency, coins);
}

Pack MetagamePlayerShopCache::GetGemsPackIdClosestTo(int32_t gems) const {
  return Closest(_stock.Gems, &PackReward::HardCurrency, gems);
}

// Searches only the groups listed here, in this order. Packs found only among the consumables,
// boosters, tickets or skins give null, and so an empty SKU in GetSku.
Pack MetagamePlayerShopCache::GetPackWithId(std::string_view id) const {
  for (const ShopPacks* packs :
       {&_stock.Gems, &_stock.GemsPromotions, &_stock.GemsPlusPromotions, &_stock.BullseyeTickets,
        &_stock.Subscriptions, &_stock.PiggyBanks, &_stock.ChampionBadges, &_stock.CoinsPiggyBanks})
    if (const auto pack = packs->find(id); pack != packs->end()) return pack->second;
  return nullptr;
}

std::string MetagamePlayerShopCache::GetSku(std::string_view id) const {
  const Pack pack = GetPackWithId(id);
  return pack ? pack->BuyInfo.Sku : "";
}

MetagamePlayerShopCache::ShownOffers MetagamePlayerShopCache::Displayable(const Offers& offers) const {
  ShownOffers shown;
  for (const auto& offer : offers)
    if (_services.checks.IsDisplayable(*offer)) shown.push_back(offer);
  return shown;
}

MetagamePlayerShopCache::ShownOffers MetagamePlayerShopCache::RemoteOffers() const {
  // With a minimum of 5, a player with 4 matches sees no remote offers and one with 5 does.
  const int32_t matches = _services.configuration->RemoteConfiguration().MinimumMatchesToShowRemoteOffers;
  return _services.player->TotalMatches() < matches ? ShownOffers() : Displayable(_stock.RemoteOffers);
}

MetagamePlayerShopCache::ShownOffers MetagamePlayerShopCache::AvailableOffersWithHook(HookType hook,
                                                                                      ShopTabType tab) const {
  ShownOffers available;
  // Applies to offers from all sources: what can't be bought at the moment is left out, whatever
  // the hook.
  const auto add = [&](const ShownOffers& offers, auto isWanted) {
    for (const auto& offer : offers)
      if (offer->CanPurchase(*_services.checks.clock) && isWanted(*offer)) available.push_back(offer);
  };
  const auto always = [](const Offer&) { return true; };
  const auto hasHook = [&](const Offer& offer) {
    return offer.Metadata.StoreTab == tab && offer.Metadata.HasHook(hook);
  };
  // Arena and special offers belong to the default tab and aren't compared with the hook, so they
  // are returned there for every hook. Remote and dynamic offers must match both the tab and the
  // hook.
  if (tab == ShopTabType::Default) {
    add(ArenaOffers(), always);
    add(SpecialOffers(), always);
  }
  add(RemoteOffers(), hasHook);
  add(DynamicRewardOffers(), hasHook);
  return available;
}

// Reads the stock's own lists instead of the displayable ones, so offers that the display checks
// hold back are included. The set removes items that several offers share.
std::set<std::string> MetagamePlayerShopCache::UnknownRewardItems() const {
  std::set<std::string> unknown;
  for (const Offers* offers :
       {&_stock.RemoteOffers, &_stock.DynamicRewardOffers, &_stock.SpecialOffers, &_stock.ArenaOffers})
    for (const auto& offer : *offers)
      if (!offer->Expired(*_services.checks.clock))
        for (std::string& id : _services.checks.UnknownRewardItems(offer->Reward()))
          unknown.insert(std::move(id));
  return unknown;
}

// Returns the first match in the order of the lists. The pointer is to the stock's own offer and
// not const, which lets the purchase methods below raise its count in place; FindOffer hands it
// out as const.
template <class Matches>
std::shared_ptr<Offer> MetagamePlayerShopCache::FindOfferThat(Matches matches) const {
  for (const Offers* offers :
       {&_stock.RemoteOffers, &_stock.DynamicRewardOffers, &_stock.SpecialOffers, &_stock.ArenaOffers})
    for (const auto& offer : *offers)
      if (matches(*offer)) return offer;
  return nullptr;
}

std::shared_ptr<const Offer> MetagamePlayerShopCache::FindOffer(std::string_view id) const {
  return FindOfferThat([&](const Offer& offer) { return offer.Id == id; });
}

// Takes the id of the offer, while UpdateBoughtPack takes that of the pack inside it. An id that
// matches nothing is ignored.
void MetagamePlayerShopCache::UpdateBoughtOffer(std::string_view id) {
  if (const auto offer = FindOfferThat([&](const Offer& offer) { return offer.Id == id; }))
    ++offer->PurchaseCount;
}

void MetagamePlayerShopCache::UpdateBoughtPack(std::string_view packId) {
  if (const auto offer = FindOfferThat([&](const Offer& offer) { return offer.Pack->Id == packId; }))
    ++offer->PurchaseCount;
  // The gem upsell isn't in the searched lists, so it is checked separately. Once bought it is
  // dropped instead of counted.
  if (_stock.GemUpsell && _stock.GemUpsell->Pack->Id == packId) _stock.GemUpsell = nullptr;
}

// Asked whenever an order is looked at, not when it is added, because an order can be claimed
// while it waits in the queue.
static bool IsOpen(const foundation::StoreOrder& order) {
  return !configuration::VolatilePreferences::Current().IsOrderClaimedOrClaiming(order.TransactionId);
}

void MetagamePlayerShopCache::AddPendingOrders(std::vector<foundation::StoreOrder> orders) {
  // An empty list raises no event, so listeners aren't woken for nothing.
  if (orders.empty()) return;
  std::ranges::move(orders, std::back_inserter(_pendingOrders));
  PendingOrdersChanged();
}

// Looks only at whether an open order exists. Claimed ones stay in the queue until PopPendingOrder
// reaches them.
bool MetagamePlayerShopCache::HasPendingOrder() const { return std::ranges::any_of(_pendingOrders, IsOpen); }

// Returns the oldest open order and discards the claimed ones before it. The order has left the
// queue by then, so the next call won't return it again.
std::optional<foundation::StoreOrder> MetagamePlayerShopCache::PopPendingOrder() {
  while (!_pendingOrders.empty()) {
    foundation::StoreOrder order = std::move(_pendingOrders.front());
    _pendingOrders.pop_front();
    if (IsOpen(order)) return order;
  }
  return std::nullopt;
}

std::shared_ptr<const Offer> MetagamePlayerShopCache::AddRemotePack(const json::Value& data) {
  const std::shared_ptr<Offer> offer = _stock.ReadRemoteOffer(data);
  if (!offer) return nullptr;
  if (!_stock.AddRemoteOffer(offer)) {
    platform::Logger::LogError("Tried to add an already existing Remote Offer");
    return nullptr;
  }
  NotifyObservers();
  // Here the offer is already in the shop and observers know of it. Null only tells the caller
  // that its reward items aren't available, so it doesn't mean that nothing was added.
  return _services.checks.HasAvailableRewardItems(offer->Reward()) ? offer : nullptr;
}

// Needs both a waiting offer and a level above the stored one: after level 3 was marked, 3 gives
// false and 4 gives true.
bool MetagamePlayerShopCache::ShouldDisplayPiggyBankContextualOffer(int32_t level) const {
  return PiggyBankContextualOffer && _services.seen->GetIntData(PiggyBankLevelSeen) < level;
}

void MetagamePlayerShopCache::MarkPiggyBankOfferSeen(int32_t level) {
  _services.seen->SetIntData(PiggyBankLevelSeen, level);
  // Without the offer, a higher level shows nothing either until a new one is set.
  PiggyBankContextualOffer.reset();
}

void MetagamePlayerShopCache::SeenShopOffers(ShopTabType tab) {
  for (const auto& offer : AvailableOffersWithHook(HookType::Store, tab)) SeenOffer(offer->UniqueId);
}

// True if the tab has no available offers, so an empty tab doesn't count as having something new.
bool MetagamePlayerShopCache::HasSeenAllShopOffers(ShopTabType tab) const {
  return std::ranges::all_of(AvailableOffersWithHook(HookType::Store, tab),
                             [&](const auto& offer) { return HasSeenOffer(offer->UniqueId); });
}

// Popups have marks of their own, so an offer seen in the shop can still count as unseen here.
void MetagamePlayerShopCache::MarkAllPopupsSeen(HookType hook) {
  for (const auto& offer : AvailableOffersWithHook(hook, ShopTabType::Default))
    SeenOfferPopup(offer->UniqueId);
}

bool MetagamePlayerShopCache::HasSeenAllPopups(HookType hook) const {
  return std::ranges::all_of(AvailableOffersWithHook(hook, ShopTabType::Default),
                             [&](const auto& offer) { return HasSeenOfferPopup(offer->UniqueId); });
}

int64_t MetagamePlayerShopCache::TimeLeft() const {
  // Never negative, even long after the deals have ended.
  return std::max<int64_t>(0, _stock.ExpirationTime - _services.checks.clock->Now());
}

bool MetagamePlayerShopCache::Expired() const {
  // At the exact moment of expiration this is still false although TimeLeft is already 0: with an
  // expiration time of 100 it turns true at 101.
  return _stock.ExpirationTime < _services.checks.clock->Now();
}

bool MetagamePlayerShopCache::GemUpsellExpired() const {
  // False if there is no upsell, so callers that need one must check for it separately.
  return _stock.GemUpsell && _stock.GemUpsell->ValidUntil < _services.checks.clock->Now();
}

int32_t MetagamePlayerShopCache::GetSoftCurrencyCost(int32_t coins) const {
  return _stock.GetSoftCurrencyCost(_services.player->HighestUnlockedTour().TourId, coins);
}

// Takes the price from the player's local balance and returns what was taken. Payment::For works
// out the split from the current coins, so it has to run before anything is deducted.
Payment MetagamePlayerShopCache::Pay(const BuyInfo& price, bool useGems) {
  const Payment paid = Payment::For(price, useGems, _services.player->SoftCurrency(), _stock.CoinsPerGem);
  // A payment with tokens touches only the tokens. Otherwise gems and coins go in one call as
  // negative rewards: 5 gems and 300 coins are passed as -5 and -300.
  if (!paid.TokenCurrency.IsEmpty())
    _services.tokens->Consume(paid.TokenCurrency.Cost, paid.TokenCurrency.Id);
  else
    _services.player->AddCurrencyRewards(-paid.HardCurrency, -int64_t{paid.SoftCurrency});
  return paid;
}

}  // namespace metagame
