/*
 * Works through the player's pending orders one by one: each is claimed behind a waiting screen,
 * reported to analytics, and its rewards shown before the next is taken. Currencies are left out
 * of those reward animations and added up, so that the wallet shows them once at the end. A failed
 * claim skips only its own order, whereas a cancelled one ends the whole run.
 */
#include "ui/screens/offers/pending_orders.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/shop/metagame_shop_config.h"
#include "metagame/shop/metagame_shop_client.h"
#include "metagame/shop/rolling_offer.h"
#include "net/metagame/failure.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/rewards/bag_open_screen.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

// The payment may have been for a step of a rolling offer.
static core::Task<> RefreshRollingOffers(Services services) {
  const core::Task<json::Value> fetching = CreateRollingOfferClient(services)->Fetch();
  // Waits for the end rather than the result, so a failure is handled by the check below and the
  // cache is left as it was.
  co_await fetching.Ended();
  if (!services || !fetching.HasSucceeded()) co_return;
  services->Caches->RollingOfferCache->UpdateCache(fetching.Get());
  services->Caches->RollingOfferCache->NotifyObservers();
}

// Returns null if the shop no longer has the product, so that its price is unknown.
static const metagame::IAPProduct* ProductOf(const ClientServices& services,
                                             const foundation::StoreOrder& order) {
  const auto& products = services.Configs->ShopConfig->Skus();
  const auto product = products.find(order.Sku);
  return product == products.end() ? nullptr : &product->second;
}

// Shows a waiting animation while the order is delivered.
static core::Task<std::optional<metagame::ClaimedReward>> ClaimBehindBag(
    core::Ref<ViewController> over, Services services, std::shared_ptr<metagame::MetagameShopClient> client,
    foundation::StoreOrder order) {
  // A local of the coroutine, so it lives until the claim ends, whichever way that happens. This
  // is why the claim is awaited here and not simply returned.
  const BagScreen waiting(services, *over, {});
  const auto claiming = client->ClaimPendingOrder(order);
  co_return co_await claiming;
}

core::Task<> PresentPendingOrders(core::Ref<ViewController> over, Services services,
                                  std::shared_ptr<IWalletViewController> wallet) {
  const auto client = CreateShopClient(services);
  const auto rewards = core::Make<RewardHandler>(services);
  rewards->Bind(*over);
  RewardHandler::Currencies delivered;
  bool hasClaimed = false;
  // Tested again before each order, so no further order is taken once the controller beneath is
  // gone.
  while (over) {
    const auto order = services->Caches->PlayerShopCache->PopPendingOrder();
    if (!order) break;
    const auto claiming = ClaimBehindBag(over, services, client, *order);
    co_await claiming.Ended();
    if (claiming.IsCancelled()) co_return;
    if (claiming.HasFailed()) {
      services->Analytics->ClaimPendingOrderFailed(order->TransactionId, net::CodeOf(claiming));
      // The order isn't put back here, so one that keeps failing can't hold up the others.
      continue;
    }
    const metagame::IAPProduct* const product = ProductOf(*services, *order);
    // Must come before SetPayer, by which statistics recognise first purchases.
    if (product) services->Analytics->PurchaseCompleted(*product, product->Price, order->TransactionId);
    const std::optional<metagame::ClaimedReward>& claimed = claiming.Get();
    // A claim can succeed without a reward. The purchase has been reported by then, but there is
    // nothing to show.
    if (!claimed) continue;
    hasClaimed = true;
    // Not awaited, so the rewards appear without waiting for this request.
    RefreshRollingOffers(services).Forget();
    // A free trial doesn't make the player a payer. An order whose product is unknown counts as
    // paid.
    if (!product || !product->FreeTrial()) services->Caches->PlayerCache->SetPayer();
    services->Analytics->ClaimPendingOrder(order->TransactionId, claimed->PackReward);
    const auto showing =
        rewards->ShowRewardsWithoutCurrenciesAnimation(*claimed, metagame::RewardOrigin::Purchase);
    const RewardHandler::Currencies money = co_await showing;
    // Two orders with 100 and 50 of hard currency end up as a single gain of 150.
    delivered.Hard += money.Hard;
    delivered.Soft += money.Soft;
  }
  wallet->ShowGains(delivered.Soft, delivered.Hard, {});
  // Once for all the orders, and not at all if none was claimed.
  if (hasClaimed) client->TryRefreshShop().Forget();
}

}  // namespace ui
