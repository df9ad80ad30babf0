/*
 * Carries a purchase from the tap to the rewards. `RequestPurchase` starts `Run`, which awaits
 * `Request`: the basic handler sells a product for money, while the offer handler first checks the
 * offer and then picks money, currency or a milestone unlock. Each of these ways returns a
 * `Purchase`, or nullopt when the purchase ended without one, and `Request` goes on only with a
 * value. Owners follow along through the events `Requested`, `Succeeded`, `Failed` and
 * `FinishedPresenting`. An offer needs `Bind` before its first request, because its dialogs and
 * rewards appear on the bound screen.
 */
#include "ui/screens/offers/purchase_handler.h"

#include "analytics/rudara_analytics.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/metagame_shop_config.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/shop/metagame_purchase_broker.h"
#include "metagame/shop/rolling_offer.h"
#include "net/metagame/failure.h"
#include "platform/modules/observability_tools_wrapper.h"
#include "ui/framework/scene_wireframe.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/offers/offer_screen.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/screens/shop/buy_coins_popup.h"

namespace ui {

using foundation::StoreOutcome;
using metagame::BuyInfo;
using Purchase = BasicPurchaseHandler::Purchase;

// Money

BasicPurchaseHandler::BasicPurchaseHandler(const Services& services, Product product,
                                           analytics::PurchaseAnalyticsDTO analytics)
    : _services(services),
      _analytics(std::move(analytics)),
      _wallet(std::make_shared<NullWalletViewController>()),
      _product(std::move(product)) {}

// Until this is called, the wallet is a `NullWalletViewController`, so the code can use `_wallet`
// without checking it. `position` is handed on to whatever shows the gains.
void BasicPurchaseHandler::Bind(ViewController& screen, std::shared_ptr<IWalletViewController> wallet,
                                core::Vector2 position) {
  _screen = &screen;
  _wallet = std::move(wallet);
  _position = position;
}

void BasicPurchaseHandler::SetImpressionId(std::string id) {
  // An empty id keeps the one already stored, so callers can pass on an id that may be empty, such
  // as that of a popup that reported no impression.
  if (!id.empty()) _analytics.ImpressionId = std::move(id);
}

// Further taps are ignored until the running request has ended, which for an offer includes the
// dialogs and the display of the rewards. Nobody awaits the task, so results reach the owner
// through events.
void BasicPurchaseHandler::RequestPurchase() {
  if (!_isRunning) Run().Forget();
}

core::Task<> BasicPurchaseHandler::Run() {
  // Keeps the handler alive across the awaits even if its owner lets go of it, which requires that
  // a shared_ptr owns it. `running` is declared after `self` and so destroyed before it: the flag
  // is cleared on every way out, while the handler still exists.
  const auto self = shared_from_this();
  struct Running {
    explicit Running(bool& flag) : flag(flag) { flag = true; }
    ~Running() { flag = false; }
    bool& flag;
  } running(_isRunning);
  co_await Request();
}

core::Task<> BasicPurchaseHandler::Request() {
  const std::optional<Purchase> purchase = co_await BuyForMoney();
  if (!purchase) co_return;
  // If the screen has closed meanwhile, nobody else shows what the player got.
  const metagame::PackReward& pack = purchase->Reward.PackReward;
  const bool isGone = !_screen || !_screen->View();
  // A pack with 500 gems and no coins is shown as gains of 0 and 500. A pack without either has
  // nothing for the wallet to show.
  if (isGone && (pack.SoftCurrency > 0 || pack.HardCurrency > 0))
    _wallet->ShowGains(pack.SoftCurrency, pack.HardCurrency, _position);
  Succeeded(*purchase);
}

std::shared_ptr<GenericPopupViewController> CreateChooseStorePopupViewController(
    std::function<void(std::optional<bool> onWeb)> chosen) {
  using Make = GenericPopupFactory;
  const auto popup = core::Make<GenericPopupViewController>();
  // `say` runs only while the popup is being built, so it may capture by reference. The handlers
  // it returns run after this function has ended, and therefore copy `chosen` and the answer.
  const auto say = [&](std::optional<bool> onWeb) { return [=] { chosen(onWeb); }; };
  popup->SetupTwoButtons(
      {Localizer::Localize("choose_store_title"), Localizer::Localize("choose_store_text")},
      Make::CreateConfirmButton(Localizer::Localize("choose_store_platform"), say(false)),
      Make::CreateConfirmButton(Localizer::Localize("choose_store_web"), say(true),
                                theme::ButtonStyle::Green),
      Make::CreateCloseButton(say(std::nullopt)));
  return popup;
}

// The answer is true for the web, false for the platform's store and nullopt if the popup was
// closed. The popup's callback holds its own copy of the source, since the local one is gone by
// the time the player answers.
core::Task<std::optional<bool>> BasicPurchaseHandler::ChooseStore() const {
  const core::CompletionSource<std::optional<bool>> source;
  const auto popup =
      CreateChooseStorePopupViewController([source](std::optional<bool> onWeb) { source.Complete(onWeb); });
  // The current screen stands in when no screen was bound.
  ViewController* const hub = _services->Wireframe->CurrentNonLoadingViewController();
  (_screen ? *_screen : *hub).PresentOnTop(popup);
  return source.GetTask();
}

core::Task<std::optional<Purchase>> BasicPurchaseHandler::BuyForMoney() {
  // Without a web checkout there is nothing to choose, and the purchase goes straight to the
  // platform's store. A null `checkout` means the same further down, after the player has chosen
  // that store.
  auto checkout = _services->Store ? _services->Store->WebCheckout() : nullptr;
  if (checkout) {
    const auto choosing = ChooseStore();
    const std::optional<bool> onWeb = co_await choosing;
    if (!onWeb) {
      // Set before `Failed`, so that listeners already find the right value. On this path `Failed`
      // comes without a `Requested` before it.
      _isCancelled = true;
      Failed();
      co_return std::nullopt;
    }
    _analytics.Metadata.Set("UseWebCheckout", *onWeb);
    if (!*onWeb) checkout = nullptr;
  }
  _services->Analytics->ContentPurchaseClicked(_analytics);
  Requested();
  const auto client = CreateShopClient(_services);
  const auto buying = client->PurchaseSKUAsync(_product.Sku, _product.PackId, _product.PackType, checkout);
  // Waits for the end of the call, however it ends. Success, failure and cancellation are then
  // read from `buying`.
  co_await buying.Ended();
  if (buying.IsCancelled()) co_return std::nullopt;  // the session has ended
  // A call that failed doesn't tell whether the payment went through. It counts as pending, so the
  // player reads that the purchase is pending rather than that it failed.
  const StoreOutcome outcome = buying.HasFailed() ? StoreOutcome::Pending : buying.Get().Outcome;
  _isCancelled = outcome == StoreOutcome::Cancelled;
  if (outcome != StoreOutcome::Bought) {
    ShowFailure(outcome);
    Failed();
    co_return std::nullopt;
  }
  const Purchase purchase = buying.Get();
  // Has to precede `ContentPurchased`, which sends `_analytics` along with the transaction's id.
  _analytics.TransactionId = purchase.TransactionId;
  const metagame::IAPProduct& product = _services->Configs->ShopConfig->Skus().at(_product.Sku);
  _services->Analytics->PurchaseCompleted(product, product.Price, purchase.TransactionId);
  _services->Analytics->ContentPurchased(_analytics);
  // Comes after the reports above, so that a first purchase is reported while the player doesn't
  // count as a payer yet. A free trial doesn't make a payer.
  if (!product.FreeTrial())
    _services->Caches->PlayerCache->SetPayer();  // statistics recognise first purchases by this
  co_return purchase;
}

// A cancelled purchase gets no message, as the player ended it on purpose.
void BasicPurchaseHandler::ShowFailure(StoreOutcome outcome) {
  if (outcome == StoreOutcome::Pending || outcome == StoreOutcome::AlreadyOwned)
    ShowToast(_services, "purchase_pending_message");
  else if (outcome == StoreOutcome::Failed)
    ShowPurchaseError();
}

void BasicPurchaseHandler::ShowPurchaseError() const { ShowToast(_services, "popup_iap_error_description"); }

std::shared_ptr<BasicPurchaseHandler> CreateBasicPurchaseHandler(const Services& services,
                                                                 const metagame::PurchasePackData& pack,
                                                                 analytics::PurchaseAnalyticsDTO analytics,
                                                                 std::string packType) {
  return std::make_shared<BasicPurchaseHandler>(
      services, BasicPurchaseHandler::Product{pack.BuyInfo.Sku, pack.Id, std::move(packType)},
      std::move(analytics));
}

// Offers

OfferPurchaseHandler::OfferPurchaseHandler(const Services& services,
                                           std::shared_ptr<const metagame::Offer> offer, std::string location,
                                           catalog::ImpressionKind impressionKind, OfferMilestone milestone)
    : BasicPurchaseHandler(services, {offer->Pack->BuyInfo.Sku, offer->Pack->Id},
                           analytics::PurchaseAnalyticsDTO::FromOffer(
                               *offer, PriceOf(services, offer->Pack->BuyInfo),
                               offer->RemainingTime(*services->Clock), location, impressionKind)),
      _offer(std::move(offer)),
      _location(std::move(location)),
      _impressionKind(impressionKind),
      _milestone(std::move(milestone)) {}

// Reports one impression per handler: once an id is stored, later calls do nothing. The id then
// travels with the purchase statistics in `_analytics`.
void OfferPurchaseHandler::ReportShown() {
  if (!_analytics.ImpressionId.empty()) return;
  SetImpressionId(_services->Analytics->ShownOffer(*_offer, _location, _impressionKind));
}
void OfferPurchaseHandler::ReportClicked() {
  _services->Analytics->ClickedOffer(*_offer, _location, _impressionKind);
  _isClickReported = true;
}
void OfferPurchaseHandler::ReportClosed() {
  _services->Analytics->ClosedOffer(*_offer, _location, _impressionKind);
}

core::Task<> OfferPurchaseHandler::Request() {
  // An owner may have reported this tap already through `ReportClicked`. The flag prevents a
  // second report, and clearing it lets the next tap be reported again.
  if (!_isClickReported) ReportClicked();
  _isClickReported = false;
  if (_offer->SoldOut()) {
    ShowToast(_services, "offer_sold_out_error");
    co_return;
  }
  // Checked at the tap, since a screen can stay open beyond the offer's end.
  if (_offer->Expired(*_services->Clock)) {
    ShowToast(_services, "offer_expired_error");
    co_return;
  }
  if (const std::string owned = FindOwnedOutfit(); !owned.empty()) {
    const bool isSure = co_await ConfirmPurchase(owned);
    if (!isSure) co_return;
  }

  // The owner may close its screen on `Succeeded`. From then on, everything is shown on the screen below.
  _screen = &ScreenOf(*_screen);
  // Nothing reads `held`. It keeps a reference to the presented controller across the awaits
  // below, until this coroutine ends.
  const ViewController::Pointer held =
      _screen->Parent() ? _screen->Parent()->PresentedViewController() : nullptr;

  if (_milestone.Chain)
    _services->Analytics->RollingOfferMilestonePurchaseRequest(_milestone.Chain->Id, _offer->Id,
                                                               _milestone.Number);
  std::optional<Purchase> purchase;
  // Money is tested first because a milestone can cost money too. A milestone at any other price
  // goes to `UnlockMilestone`, and other offers are paid from the player's balance.
  if (_offer->Pack->BuyInfo.Currency() == BuyInfo::CurrencyType::Iap) {
    purchase = co_await BuyForMoney();
    if (purchase)
      _services->Analytics->PurchasedOfferWithIap(*_offer, purchase->TransactionId, _location,
                                                  _impressionKind);
    if (purchase && _milestone.Chain)
      _services->Analytics->RollingOfferMilestonePurchaseSuccess(_milestone.Chain->Id, _offer->Id,
                                                                 _milestone.Number, purchase->TransactionId);
  } else if (_milestone.Chain) {
    purchase = co_await UnlockMilestone();
  } else {
    const std::optional<bool> useGems = co_await EnsureBalance();
    if (useGems) purchase = co_await BuyWithCurrency(*useGems);
  }
  if (!purchase) co_return;
  // `Succeeded` fires before the rewards appear, so the owner can clear its screen for them.
  // `FinishedPresenting` follows once they have been shown.
  Succeeded(*purchase);
  co_await ShowRewards(purchase->Reward);
  FinishedPresenting();
}

// Gives the text for the first outfit in the offer that the player already has, or an empty string
// if there is none. With outfits A and B of which B is owned, the warning names B.
std::string OfferPurchaseHandler::FindOwnedOutfit() const {
  const auto& inventory = *_services->Caches->PlayerInventoryCache;
  const std::vector<std::string>& skins = _offer->Reward().Skins;
  const auto owned =
      std::ranges::find_if(skins, [&](const std::string& id) { return inventory.HasSkin(id); });
  return owned == skins.end() ? "" : OfferTextsOf(_services).FormatSkinPrizeDescription(*owned).Text;
}

core::Task<bool> OfferPurchaseHandler::ConfirmPurchase(std::string ownedOutfit) {
  using Make = GenericPopupFactory;
  core::CompletionSource<bool> source;
  // Taken now, because `source` is moved into `say` below. Each button's handler then carries a
  // copy of it, and closing the popup counts as a no.
  const auto answer = source.GetTask();
  const auto popup = core::Make<GenericPopupViewController>();
  const auto say = [source = std::move(source)](bool isSure) { return [=] { source.Complete(isSure); }; };
  popup->SetupTwoButtons(
      {OfferTitle(_services, *_offer, true), Localizer::Localize("outfit_owned_warning", {ownedOutfit})},
      Make::CreateCancelButton(Localizer::Localize("popup_button_no"), say(false)),
      Make::CreateConfirmButton(Localizer::Localize("outfit_owned_confirm"), say(true)),
      Make::CreateCloseButton(say(false)));
  _screen->PresentViewController(popup);
  return answer;
}

core::Task<> OfferPurchaseHandler::OfferMissingGems(int32_t gems) {
  const GemsPromotion promotion{
      .MissingGems = gems, .Location = "Offer", .Reason = "GemsPromotionForSegmentedOfferPurchase"};
  // The result is dropped: whether or not the player gets gems here, the current purchase ends and
  // needs another tap.
  return OfferGems(_screen, _services, promotion, _wallet).WithoutValue();
}

// Returns nullopt if the purchase can't go on, and otherwise whether gems replace missing coins. A
// shortage is dealt with here, before anything is requested from the server.
core::Task<std::optional<bool>> OfferPurchaseHandler::EnsureBalance() {
  const metagame::MetagameCacheCollection& caches = *_services->Caches;
  const metagame::MetagamePurchaseBroker broker(caches.PlayerCache, caches.PlayerShopCache,
                                                caches.PlayerTokensCache);
  const BuyInfo& price = _offer->Pack->BuyInfo;
  switch (price.Currency()) {
    case BuyInfo::CurrencyType::Hard:
      if (broker.HasHardCurrency(price.HardCurrency)) co_return false;
      // With a price of 300 gems and a balance of 120, the promotion is for 180.
      co_await OfferMissingGems(price.HardCurrency - caches.PlayerCache->HardCurrency());
      co_return std::nullopt;  // the player has to tap again

    case BuyInfo::CurrencyType::Soft: {
      if (broker.HasSoftCurrency(price.SoftCurrency)) co_return false;
      const auto lacking = broker.CalculateCurrencyValues(price.SoftCurrency);
      const core::Task<bool> asking = AskToReplaceCoins(_screen, lacking, _wallet);
      const bool wantsThem = co_await asking;
      if (!wantsThem) co_return std::nullopt;
      // The player agreed to replace the missing coins. If the gems suffice, the purchase goes on
      // with true. If 40 gems are missing, those are offered instead and the purchase ends.
      if (lacking.MissingGems <= 0) co_return true;
      co_await OfferMissingGems(lacking.MissingGems);
      co_return std::nullopt;
    }

    case BuyInfo::CurrencyType::Token: {
      using enum metagame::MetagamePurchaseBrokerFailureReason;
      // Both callbacks write to or use locals, and `canPay` is read right after the call, so the
      // broker has to run them before it returns.
      bool canPay = false;
      broker.ShopPurchaseWithCustomCurrency(
          price.TokenCurrency.Id, price.TokenCurrency.Cost, [&] { canPay = true; },
          [&](auto reason) {
            ShowToast(_services, reason == TicketUnavailable ? "ticket_expired" : "not_enough_tickets");
          });
      if (canPay) co_return false;
      co_return std::nullopt;
    }

    // Other kinds of price have no balance to check here. `Request` has already sent those in real
    // money another way.
    default: co_return false;
  }
}

core::Task<std::optional<Purchase>> OfferPurchaseHandler::BuyWithCurrency(bool useGems) {
  _services->Analytics->ContentPurchaseClicked(_analytics);
  Requested();
  const auto client = CreateShopClient(_services);
  const auto buying = client->BuyRemoteOfferWithCurrency(_offer, useGems);
  co_await buying.Ended();
  if (!buying.HasSucceeded()) {
    // A cancelled call shows no error, but `Failed` still fires.
    if (buying.HasFailed()) ShowPurchaseError();
    Failed();
    co_return std::nullopt;
  }
  const auto& bought = buying.Get();
  _services->Analytics->ContentPurchased(_analytics);
  // Reports what was paid according to the response, not the listed price: the two differ when
  // gems replaced coins.
  _services->Analytics->PurchasedOfferWithCurrency(_offer->Reward(), core::Name(_offer->Kind),
                                                   bought.Paid.HardCurrency, bought.Paid.SoftCurrency);
  co_return Purchase{.Outcome = StoreOutcome::Bought, .Reward = bought.Reward};
}

core::Task<std::optional<Purchase>> OfferPurchaseHandler::UnlockMilestone() {
  analytics::RudaraAnalytics& analytics = *_services->Analytics;
  if (_offer->Pack->BuyInfo.Currency() != BuyInfo::CurrencyType::None) {  // steps cost real money or nothing
    ShowPurchaseError();
    Failed();
    co_return std::nullopt;
  }
  Requested();
  const auto client = CreateRollingOfferClient(_services);
  const auto unlocking = client->Purchase(_milestone.Chain->Id, *_offer);
  co_await unlocking.Ended();
  if (unlocking.IsCancelled()) co_return std::nullopt;  // the session has ended
  const std::string unlocked = unlocking.HasFailed() ? "" : unlocking.Get().MilestoneId;
  // A failed call leaves `unlocked` empty, so one comparison catches both a failure and a response
  // for another milestone, such as "step_4" when "step_3" was requested. In the second case there
  // is no error to read, and the log gets an empty one.
  if (unlocked != _offer->Id) {
    const auto error =
        unlocking.HasFailed() ? net::ErrorOf(unlocking.Error()) : net::MetagameClientErrorResponse();
    platform::ObservabilityToolsWrapper::LogError(
        "RollingOfferMilestonePurchaseFailed",
        {{"Type", "free"},
         {"InstanceID", _milestone.Chain->Id},
         {"ExpectedMilestoneNumber", std::to_string(_milestone.Number)},
         {"ExpectedMilestoneID", _offer->Id},
         {"ReceivedMilestoneID", unlocked},
         {"Error", error.Msg},
         {"ErrorCode", error.Code}});
    Resync();
    Failed();
    co_return std::nullopt;
  }
  // The transaction id is empty because a free step has no payment.
  analytics.RollingOfferMilestonePurchaseSuccess(_milestone.Chain->Id, _offer->Id, _milestone.Number, "");
  analytics.ReceivedRewards(_offer->Reward(), core::Name(_offer->Kind));
  co_return Purchase{.Outcome = StoreOutcome::Bought, .Reward = unlocking.Get().Reward};
}

core::Task<> OfferPurchaseHandler::ShowRewards(metagame::ClaimedReward reward) {
  if (!_screen) co_return;
  const auto rewards = core::Make<RewardHandler>(_services);
  rewards->Bind(*_screen, _wallet, _position);
  // The connection stays in scope until the rewards have been shown, so that bags opened meanwhile
  // are reported. Capturing `this` relies on `Run` keeping the handler alive.
  const core::Connection opening = rewards->BagOpened.Add([this](const metagame::MetagameBagPrize& prize) {
    _services->Analytics->OpenOfferBagRewards(*_offer, prize, _location, _impressionKind);
  });
  const auto origin =
      _milestone.Chain ? metagame::RewardOrigin::RollingOffer : metagame::RewardOrigin::Purchase;
  const auto shown = rewards->ShowRewards(std::move(reward), origin);
  // Waits for any kind of end, so `FinishedPresenting` still follows if showing the rewards fails.
  co_await shown.Ended();
}

}  // namespace ui
