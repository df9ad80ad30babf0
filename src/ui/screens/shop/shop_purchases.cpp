/*
 * Sells coins and bags for gems, and gems for money. Coins and bags share a path: an Offer method
 * presents a popup, a click on it starts a coroutine, and BuyWithGems receives a request that
 * closes the popup and calls the shop's client. Gems go through a purchase handler instead, whose
 * success arrives as an event. BuyGems flushes the queued impressions first, so that they are
 * reported ahead of the purchase.
 */
#include "ui/screens/shop/shop_purchases.h"

#include "analytics/rudara_analytics.h"
#include "configuration/volatile_preferences.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/screens/rewards/bag_content_view.h"
#include "ui/screens/rewards/bag_open_screen.h"
#include "ui/screens/shop/coins_cell.h"
#include "ui/screens/shop/confirm_buy_currency.h"
#include "ui/screens/shop/shop.h"
#include "ui/screens/shop/shop_impressions.h"

namespace ui {

constexpr const char *kLocation = ShopContext::Location, *kNotEnough = "NotEnoughGems";

// Coins

void ShopPurchases::OfferCoins(const ShopCoinsInfo& pack, core::Vector2 position) {
  // The popup's view owns the connection, so the click handler lives no longer than the popup. The
  // pack is captured by value because the caller's reference may be gone by the time the player
  // clicks.
  const auto popup = CreateShopBuyCoinsController(pack, _shop->Hub->Wallet);
  popup->TView().Own(popup->BuyClicked.Add([this, popup = core::Ref<ViewController>(popup), pack, position] {
    BuyCoins(popup, pack, position).Forget();
  }));
  _shop->Hub->Hub->PresentViewController(popup);
}

core::Task<> ShopPurchases::BuyCoins(core::Ref<ViewController> popup, ShopCoinsInfo pack,
                                     core::Vector2 position) {
  const Services services = _shop->Hub->Services;
  const auto player = services->Caches->PlayerCache;
  const auto analytics = services->Analytics;
  // A shortage is only reported here and doesn't end the purchase. With 60 gems and a price of
  // 100, the cancellation is logged, and BuyWithGems still runs with the promotion for the missing
  // gems.
  if (player->HardCurrency() < pack.cellPrice)
    analytics->CancelBuyCoins(pack.cellId, pack.cellPrice, kNotEnough, kLocation);
  // Captures by reference, which works because the locals and parameters live in this coroutine's
  // frame, and the frame stays until `buying` has been awaited below. Don't return before that
  // await.
  const std::function<core::Task<>()> request = [&] {
    static_cast<ShopConfirmBuyCurrencyViewController&>(*popup).Close();
    core::Task<> buying = _shop->Client->BuyCoinsPackWithId(pack.cellId);
    // The coins fly without waiting for the back end's answer. The returned task still carries the
    // result to BuyWithGems.
    _shop->Hub->Wallet->ShowGains(pack.cellReward, 0, position);
    return buying;
  };
  const GemsPromotion promotion{.Location = kLocation};
  const core::Task<bool> buying =
      BuyWithGems(popup, services, pack.cellPrice, promotion, _shop->Hub->Wallet, request);
  // Statistics are written only after a successful purchase. What the player gains counts as
  // positive and what is spent as negative, so a pack of 500 coins for 20 gems is logged as +500
  // coins and -20 gems.
  if (!co_await buying) co_return;
  analytics->BuyCoins(pack.cellId, pack.cellPrice, kLocation);
  analytics->CoinsVariation(pack.cellReward, "CoinsPackReward");
  analytics->GemsVariation(-pack.cellPrice, "CoinsPackOnShop");
}

// Bags

void ShopPurchases::OfferBag(const ShopBagsInfo& bag, core::Vector2 position) {
  const auto popup = core::Make<BagRankingContentViewController>(_shop->Hub->Services, _shop->Hub->Wallet,
                                                                 bag, /*isForSale=*/true);
  popup->TView().Own(popup->BuyClicked.Add([this, popup = core::Ref<ViewController>(popup), bag, position] {
    BuyBag(popup, bag, position).Forget();
  }));
  _shop->Hub->Hub->PresentViewController(popup);
}

core::Task<> ShopPurchases::BuyBag(core::Ref<ViewController> popup, ShopBagsInfo bag,
                                   core::Vector2 position) {
  const Services services = _shop->Hub->Services;
  const auto analytics = services->Analytics;
  if (services->Caches->PlayerCache->HardCurrency() < bag.CellPrice)
    analytics->CancelBuyBag(bag.PackId, bag.CellPrice, kNotEnough, kLocation);
  // OpenBag takes its arguments by value, so its own frame holds copies of the popup, the bag and
  // the position.
  const std::function<core::Task<>()> request = [&] { return OpenBag(popup, bag, position); };
  const GemsPromotion promotion{.Location = kLocation};
  const core::Task<bool> buying =
      BuyWithGems(popup, services, bag.CellPrice, promotion, _shop->Hub->Wallet, request);
  // The result isn't needed, because OpenBag reports a successful purchase itself. The await keeps
  // alive the frame that `request` refers to.
  co_await buying;
}

core::Task<> ShopPurchases::OpenBag(core::Ref<ViewController> popup, ShopBagsInfo bag,
                                    core::Vector2 position) {
  // Turns the popup's closing callback into something that can be awaited, so that the bag opening
  // starts only after the popup has closed. The task must be taken before the source is moved into
  // the callback.
  core::CompletionSource<> source;
  const core::Task<> closed = source.GetTask();
  static_cast<BagRankingContentViewController&>(*popup).Close(
      [source = std::move(source)] { source.Complete(); });
  co_await closed;

  // Copied into locals so that the callbacks below hold the client and the statistics themselves
  // and don't depend on `this`.
  const auto client = _shop->Client;
  const auto analytics = _shop->Hub->Services->Analytics;
  const auto report = [analytics, bag](const core::Task<metagame::MetagameBagPrize>& bought) {
    if (!bought.HasSucceeded()) return;
    analytics->GemsVariation(-bag.CellPrice, "BagOpenOnShop");
    analytics->BuyBag(bag.PackId, bag.CellPrice, kLocation);
    analytics->OpenPendingBag(bought.Get(), "ShopBag", /*isCredited=*/false);
  };
  // Nothing is bought until the opening screen calls this function. The report is attached to the
  // same task that the screen receives, so a failed request reaches the screen but leaves no trace
  // of a purchase in the statistics.
  const std::function<core::Task<metagame::MetagameBagPrize>()> collect = [client, bag, report] {
    const core::Task<metagame::MetagameBagPrize> buying = client->BuyBagPackWithId(bag.PackId);
    buying.Then(report);
    return buying;
  };
  const core::Task<> opening = _shop->Hub->Hub->ShowBagOpening({bag.BagType, bag.BagType}, collect, position);
  co_await opening;
}

// Gems

bool ShopPurchases::IsPaying() {
  return configuration::VolatilePreferences::Current().WaitingForIapResponse();
}

analytics::PurchaseAnalyticsDTO ShopPurchases::Describe(const Services& services,
                                                        const metagame::PurchasePackData& gems,
                                                        metagame::ProductKind kind) {
  return analytics::PurchaseAnalyticsDTO::FromPurchasePack(gems, PriceOf(services, gems.BuyInfo), kLocation,
                                                           kind, catalog::ImpressionKind::STORE);
}

void ShopPurchases::BuyGems(std::shared_ptr<const metagame::PurchasePackData> pack,
                            metagame::ProductKind kind, core::Vector2 position) {
  // The flag is global, not a member, so a payment started elsewhere blocks this one too. The tap
  // is then ignored without a message.
  if (IsPaying()) return;
  _shop->Impressions->SendAll();
  const Services& services = _shop->Hub->Services;
  // Kept in a member because the payment outlasts this call. A new purchase replaces the handler
  // of the one before.
  _gems = CreateBasicPurchaseHandler(services, *pack, Describe(services, *pack, kind));
  _gems->SetImpressionId(_shop->Impressions->IdFor(pack->Id));
  _gems->Bind(*_shop->Hub->Hub, _shop->Hub->Wallet, position);
  // Subscribed before RequestPurchase, so that even an immediate answer is heard. Assigning the
  // connection replaces the one to the previous handler. The id is copied, so the callback doesn't
  // need the pack.
  _answer = _gems->Succeeded.Add(
      [this, kind, position, id = pack->Id](const metagame::MetagameShopClient::StorePurchase& purchase) {
        _shop->Hub->Services->Analytics->BuyGems(id, kLocation);
        // The amount comes from the store's answer rather than from the pack on display, so the
        // wallet animation and the statistics match what was granted.
        const int32_t gems = purchase.Reward.PackReward.HardCurrency;
        _shop->Hub->Wallet->ShowGains(0, gems, position);
        _shop->Hub->Services->Analytics->GemsVariation(
            gems, kind == metagame::ProductKind::GemUpsell ? "GemsUpsellPackReward" : "GemsPackReward");
        _shop->Client->RefreshShop().Forget();
      });
  _gems->RequestPurchase();
}

}  // namespace ui
