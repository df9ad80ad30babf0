#include "ui/screens/offers/pending_orders.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/shop/metagame_shop_client.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

core::Task<> PresentPendingOrders(core::Ref<ViewController> over, Services services,
                                  std::shared_ptr<IWalletViewController> wallet) {
  const auto client = CreateShopClient(services);
  const auto rewards = core::Make<RewardHandler>(services);
  rewards->Bind(*over);
  RewardHandler::Currencies delivered;
  bool hasClaimed = false;
  while (const auto order = services->Caches->PlayerShopCache->PopPendingOrder()) {
    const auto claiming = client->ClaimPendingOrder(*order);
    co_await claiming.Ended();
    if (claiming.IsCancelled()) co_return;
    if (claiming.HasFailed()) {
      services->Analytics->ClaimPendingOrderFailed(order->TransactionId, "refused");
      continue;
    }
    const std::optional<metagame::ClaimedReward>& claimed = claiming.Get();
    if (!claimed) continue;
    hasClaimed = true;
    services->Caches->PlayerCache->SetPayer();
    services->Analytics->ClaimPendingOrder(order->TransactionId, claimed->PackReward);
    const auto showing =
        rewards->ShowRewardsWithoutCurrenciesAnimation(*claimed, metagame::RewardOrigin::Purchase);
    const RewardHandler::Currencies money = co_await showing;
    delivered.Hard += money.Hard;
    delivered.Soft += money.Soft;
  }
  wallet->ShowGains(delivered.Soft, delivered.Hard, {});
  if (hasClaimed) client->TryRefreshShop().Forget();
}

}  // namespace ui
