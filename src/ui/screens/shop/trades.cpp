/*
 * Takes a card or string trade from the confirmation popup through the bag to the chosen option,
 * and sells an early refresh for gems. The base class fixes the order of steps; the two subclasses
 * supply the requests, the analytics call and the answer to a refusal. Open leads to Confirm,
 * whose acceptance starts OpenBag under _opening, and the bag's OptionSelected event starts Take.
 * The steps share one trade cache, which can change while a popup is up or a request runs, so the
 * confirmation and refresh popups watch it. After a purchased refresh, BuyRefresh leads back to
 * Open.
 */
#include "ui/screens/shop/trades.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/json.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/card_trade_clients.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/premium.h"
#include "net/metagame/failure.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/consumables/equip_consumable.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/rewards/prism_bag.h"
#include "ui/screens/season/pro_pass_popup.h"
#include "ui/screens/shop/trade_kind.h"
#include "ui/screens/shop/trade_popups.h"

namespace ui {

namespace {

// Describes the error for analytics. Returns an empty text if the request hasn't failed.
std::string WhyFailed(const core::Task<>& request) {
  if (!request.HasFailed()) return "";
  const net::MetagameClientErrorResponse error = net::ErrorOf(request.Error());
  return "Error: code = " + error.Code + ", data = " + json::Write(error.Payload());
}

}  // namespace

// Kind is kept as a reference, not a copy, so the given kind has to outlive this object.
ShopTrade::ShopTrade(const ShopRef& shop, const TradeKind& kind,
                     std::shared_ptr<metagame::CardTradeCache> cache)
    : Kind(kind), _shop(shop), _cache(std::move(cache)) {}

ShopTrade::State ShopTrade::GetButtonActionState() const {
  // Validity comes first: without a valid trade the player sees TradeUnavailable, even if a
  // refresh could be claimed.
  if (!_cache->HasValidTrade()) return State::TradeUnavailable;
  return _cache->PlayerHasToClaimRefresh() ? State::Refresh : State::Trade;
}

bool ShopTrade::CanOfferPass() const {
  // The pass is offered only while it is enabled, not yet active, not blocked from purchase, and a
  // season is running.
  const metagame::MetagameCacheCollection& caches = *_shop->Hub->Services->Caches;
  return caches.PremiumCache->IsEnabled() && !caches.PremiumCache->IsActive() &&
         !caches.PremiumCache->IsPurchaseBlocked && caches.SeasonCache->CurrentSeason();
}

void ShopTrade::OfferPass() {
  const HubRef& hub = _shop->Hub;
  OfferProPass(*hub->Hub, hub->Services,
               {.Location = Kind.PassLocation, .IsContextual = false, .OffersFreeTier = false});
}

void ShopTrade::ShowInfo() {
  const HubRef& hub = _shop->Hub;
  hub->Hub->PresentViewController(
      core::Make<CardTradeInfoPopupViewController>(hub->Services, hub->Wallet, Kind));
}

void ShopTrade::ShowExpiredMessage() const { ShowToast(_shop->Hub->Services, "string_trade_expired"); }

// The trade

void ShopTrade::Confirm(const std::string& itemId) {
  const HubRef& hub = _shop->Hub;
  // The wildcard and quantity are a snapshot of the cache. OpenBag reads the cache again later,
  // which is why a cache change has to decline this popup.
  const TradeOffer offer{itemId, _cache->WildcardBoosterId(), _cache->PlayerItemQuantity()};
  const auto popup = core::Make<CardTradeOpenConfirmationPopupViewController>(hub->Services, offer);
  // Accepting runs OpenBag through the guard, so _opening.IsRunning() can tell StringTrade::Open
  // that a bag is on its way.
  popup->TView().Own(popup->Accepted.Add([this] { _opening.Start([this] { return OpenBag(); }); }));
  // Closes the popup when the cache changes, since its content may then be wrong.
  popup->TView().Own(
      _cache->AddCacheObserverCallback([popup = popup.get()](const auto&) { popup->Decline(); },
                                       /*addOnly=*/true));
  hub->Hub->PresentViewController(popup);
}

core::Task<> ShopTrade::OpenBag() {
  const core::Task<> opening = RequestBag();
  co_await opening.Ended();
  // A cancelled request ends here without analytics. Success and failure are both reported before
  // the failure leaves, and expiry is checked only after a successful request.
  if (opening.IsCancelled()) co_return;
  ReportBag(opening.HasSucceeded(), WhyFailed(opening));
  if (!opening.HasSucceeded()) co_return;
  if (_cache->TradeExpired()) co_return ShowExpiredMessage();
  const auto bag = CreatePrismBagOpenViewController(_shop->Hub->Services,
                                                    {.ResourceId = _cache->PlayerItemId(),
                                                     .ResourceQuantity = _cache->PlayerItemQuantity(),
                                                     .WildcardBoosterId = _cache->WildcardBoosterId(),
                                                     .Options = _cache->TradeOptions()});
  bag->TView().Own(bag->OptionSelected.Add([this, bag = core::Ref<PrismBagOpenViewController>(bag)](
                                               const std::string& id) { Take(bag, id).Forget(); }));
  // Whether this trade was free is read while the bag is set up, because the cache may describe
  // another trade by the time the bag finishes. CanOfferPass is asked at the end, when its answer
  // matters.
  bag->TView().Own(bag->Finished.Add([this, wasFree = _cache->FreeTrade()] {
    if (wasFree && CanOfferPass()) OfferPass();
  }));
  _shop->Hub->Hub->PresentOnTop(bag);
}

// Both parameters are values because the coroutine outlives the event call that starts it. A
// reference to the event's id could dangle after the first co_await.
core::Task<> ShopTrade::Take(core::Ref<PrismBagOpenViewController> bag, std::string optionId) {
  const core::Task<> taking = RequestOption(optionId);
  co_await taking.Ended();
  // The bag may be gone when the answer arrives. Then there is nobody to tell, even if the request
  // succeeded.
  if (!bag) co_return;
  if (taking.HasSucceeded()) co_return bag->OnConfirmationSuccess();
  if (taking.IsCancelled()) co_return bag->OnConfirmationFail("");  // no answer: the player may retry
  (*_shop->Hub->Services->Analytics.*Kind.Confirmation)(false, WhyFailed(taking));
  OnRefused(*bag, net::CodeOf(taking));
}

// The next trade

void ShopTrade::OpenBuyRefresh() {
  const HubRef& hub = _shop->Hub;
  // The price is read once, so the popup and BuyRefresh work with the same figure even if the
  // cache changes in between.
  const int32_t cost = _cache->TradeCost();
  const auto popup =
      core::Make<CardTradeInfoPopupViewController>(hub->Services, hub->Wallet, Kind, std::optional(cost));
  popup->TView().Own(
      popup->RefreshClicked.Add([this, popup = core::Ref<CardTradeInfoPopupViewController>(popup), cost] {
        BuyRefresh(popup, cost).Forget();
      }));
  // Closes the popup when the next trade becomes free, since it can't be bought any more.
  popup->TView().Own(_cache->AddCacheObserverCallback(
      [this, popup = popup.get()](const auto&) {
        // TradeUnavailable closes the popup too. The call is virtual, so for strings this includes
        // having no eligible string left.
        if (GetButtonActionState() != State::Refresh) popup->Close();
      },
      /*addOnly=*/true));
  hub->Hub->PresentViewController(popup);
}

core::Task<> ShopTrade::BuyRefresh(core::Ref<CardTradeInfoPopupViewController> popup, int32_t cost) {
  const Services services = _shop->Hub->Services;
  const auto analytics = services->Analytics;
  // Capturing by reference holds across the co_await, since the locals and cost live in the
  // coroutine's frame until it ends.
  const auto report = [&](bool success, std::string_view reason) {
    (*analytics.*Kind.RefreshClicked)(success, cost, reason);
  };
  // A shortfall is reported but doesn't end the purchase: BuyWithGems still runs, with the gems
  // promotion. At a cost of 50 and a balance of 30, missing is 20.
  if (const int32_t missing = cost - services->Caches->PlayerCache->HardCurrency(); missing > 0)
    report(false, "Not enough gems. Missing gems = " + std::to_string(missing));
  const std::function<core::Task<>()> request = [&] {
    popup->Close();
    return RequestRefresh();
  };
  const GemsPromotion promotion{.Location = ShopContext::Location};
  const core::Task<bool> buying =
      BuyWithGems(core::Ref<ViewController>(popup), services, cost, promotion, _shop->Hub->Wallet, request);
  co_await buying.Ended();
  if (buying.IsCancelled()) co_return;
  if (buying.HasFailed()) co_return report(false, WhyFailed(buying.WithoutValue()));
  // A purchase that ends with false is neither a success nor an error, so nothing is reported and
  // no gems are recorded as spent.
  if (!buying.Get()) co_return;
  report(true, "");
  analytics->GemsVariation(-cost, Kind.RefreshReason);
  if (_shop->Hub->Hub->IsShown(MainHubTab::Shop)) Open();  // the player may have left meanwhile
}

// Cards

MaxedCardTrade::MaxedCardTrade(const ShopRef& shop)
    : ShopTrade(shop, TradeKind::Cards, shop->Hub->Services->Caches->MaxedCardTradeCache),
      _client(CreateMaxedCardTradeClient(shop->Hub->Services)) {}

void MaxedCardTrade::Open() {
  // Does nothing in the other two states, so BuyRefresh can call it without checking whether a
  // trade is really available.
  if (GetButtonActionState() == State::Trade) Confirm(Cache().PlayerItemId());
}

core::Task<> MaxedCardTrade::RequestBag() { return _client->OpenPlayerMaxedCardTradeBag(); }
core::Task<> MaxedCardTrade::RequestOption(const std::string& optionId) {
  return _client->ConfirmPlayerMaxedCardTradeOption(optionId);
}
core::Task<> MaxedCardTrade::RequestRefresh() { return _client->BuyRefreshPlayerMaxedCardTrade(); }

void MaxedCardTrade::ReportBag(bool success, std::string_view reason) const {
  _shop->Hub->Services->Analytics->MaxedCardTradeOpenConfirmationPopupTrade(success, reason,
                                                                            Cache().PaidWithWildcards());
}
void MaxedCardTrade::OnRefused(PrismBagOpenViewController& bag, std::string_view code) const {
  bag.OnConfirmationFail(code);
}

// Strings

static metagame::MetagameStringsTradeCache& StringsOf(const ShopRef& shop) {
  // The same cache that the constructor hands to the base class, but as its own type, for the
  // calls about eligible strings.
  return *shop->Hub->Services->Caches->StringsTradeCache;
}

StringTrade::StringTrade(const ShopRef& shop)
    : ShopTrade(shop, TradeKind::Strings, shop->Hub->Services->Caches->StringsTradeCache),
      _client(CreateStringTradeClient(shop->Hub->Services)) {}

ShopTrade::State StringTrade::GetButtonActionState() const {
  // Without an eligible string a refresh would be of no use, so the Refresh state is hidden as
  // well.
  return StringsOf(_shop).HasEligibleString() ? ShopTrade::GetButtonActionState() : State::TradeUnavailable;
}

void StringTrade::Open() {
  if (_opening.IsRunning()) return;  // the player has just agreed to give another string
  const HubRef& hub = _shop->Hub;
  // OnSelect needs the picker, but is passed in to create it. This shared holder starts empty and
  // is filled once the picker exists; the callback does nothing while it is null.
  const auto choice = std::make_shared<core::Ref<ViewController>>();
  const auto picker = CreateEquipConsumableViewController(
      hub->Services, hub->Wallet,
      {.Items = StringsOf(_shop).GetEligibleStrings(),
       .SkipDescriptionPopup = true,
       .OnSelect = [self = core::Ref<StringTrade>(this), choice](const std::string& id) {
         if (!self || !*choice) return;
         (*choice)->SelfDismiss();
         // The id must be in the cache before Confirm: OpenBag and RequestOption take the item
         // from there, not from Confirm's argument.
         StringsOf(self->_shop).SetPlayerItemId(id);
         self->Confirm(id);
       }});
  *choice = picker;
  hub->Hub->PresentViewController(picker);
}

core::Task<> StringTrade::RequestBag() { return _client->OpenPlayerStringTradeBag(); }
core::Task<> StringTrade::RequestOption(const std::string& optionId) {
  // Unlike the card request, this one names the given string as well as the chosen option.
  return _client->ConfirmPlayerStringTradeOption(Cache().PlayerItemId(), optionId);
}
core::Task<> StringTrade::RequestRefresh() { return _client->BuyRefreshPlayerStringTrade(); }

void StringTrade::ReportBag(bool success, std::string_view reason) const {
  _shop->Hub->Services->Analytics->StringTradeOpenConfirmationPopupTrade(success, reason);
}
void StringTrade::OnRefused(PrismBagOpenViewController& bag, std::string_view) const {
  // Every refusal counts as an expired trade here, whatever its code, while cards pass the code on
  // to the bag.
  bag.OnConfirmationExpired();
  ShowExpiredMessage();
}

}  // namespace ui
