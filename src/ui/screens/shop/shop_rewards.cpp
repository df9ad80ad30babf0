/*
 * Claims the shop's gifts, directly or after an ad, then shows and reports them. Both ways meet in
 * Claim, which splits on whether the gift holds a bag: with one, the opening screen triggers the
 * request through a callback, and the rest of the gift is shown afterwards; without one, request
 * and presentation overlap. In both cases statistics are written only once the back end has
 * answered.
 */
#include "ui/screens/shop/shop_rewards.h"

#include "analytics/rudara_analytics.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/rewards/bag_prize.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/rewards/bag_open_screen.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

using metagame::MetagameBagPrize;
using metagame::PackReward;

// Reports everything in a gift except its bag.
static void Report(analytics::RudaraAnalytics& analytics, const PackReward& gift) {
  // Each kind of content is reported as a claim of its own. A gift of 200 coins and 50 gems yields
  // two claims, first (0, 50) for the gems and then (200, 0) for the coins.
  if (const auto item = gift.ItemReward(); item.Quantity > 0) {
    analytics.ClaimFreeGift(0, 0, item.Id, "");
    analytics.GiftCardVar(item.Id, item.Quantity);
  }
  if (gift.HasHardCurrency()) {
    analytics.ClaimFreeGift(0, gift.HardCurrency, "", "");
    analytics.GemsVariation(gift.HardCurrency, "ShopFreeGift");
  }
  if (gift.HasSoftCurrency()) {
    analytics.ClaimFreeGift(gift.SoftCurrency, 0, "", "");
    analytics.CoinsVariation(gift.SoftCurrency, "ShopFreeGift");
  }
}

bool ShopRewards::WarnIfUnavailable(const std::string& dealId) const {
  const Services& services = _shop->Hub->Services;
  const metagame::PlayerStoreDeal* deal = services->Caches->PlayerShopCache->FindStoreItem(dealId);
  // A deal that has vanished from the cache is treated like one that is no longer available.
  if (deal && deal->IsAvailable()) return true;
  ShowToast(services, "shop_item_claimed_message");
  return false;
}

core::Task<> ShopRewards::Watch(std::string dealId, core::Vector2 position) {
  // Checked before the ad, so that nobody watches one for a deal that is gone. Claim checks again,
  // because the deal may disappear while the ad plays.
  if (!WarnIfUnavailable(dealId)) co_return;
  const Services services = _shop->Hub->Services;
  try {
    co_await services->Ads->ClaimDailyPack();
  } catch (const liveops::AdFailure& failure) {
    ShowToast(services, failure.what());
    co_return;
  }
  co_await Claim(dealId, position);
}

// A single request claims everything in the gift.
core::Task<> ShopRewards::Claim(std::string dealId, core::Vector2 position) {
  if (!WarnIfUnavailable(dealId)) co_return;
  const auto shop = _shop->Hub->Services->Caches->PlayerShopCache;
  // A copy, since the cache may change during the waits below and the gift is still needed after
  // them.
  PackReward gift = shop->GetStoreItem(dealId).Goods();
  if (gift.ChestReward().Quantity > 0) {
    const core::Task<> opening = OpenBag(dealId, gift, position);
    co_await opening;
    // The bag has been shown by now. Clearing it leaves the rest for ShowGift: from a bag and 50
    // coins, only the coins still fly to the wallet.
    gift.Chests.clear();
    co_return ShowGift(std::move(gift), position).Forget();
  }
  const auto analytics = _shop->Hub->Services->Analytics;
  // The request starts first and the presentation runs alongside it, so the player doesn't wait
  // for the back end. If the claim fails, the await throws and Report is skipped.
  const auto claiming = _shop->Client->BuyGiftPackWithId(dealId);
  const core::Task<> showing = ShowGift(gift, position);
  co_await claiming;
  Report(*analytics, gift);
  co_await showing;
}

core::Task<> ShopRewards::OpenBag(std::string dealId, PackReward gift, core::Vector2 position) {
  const std::string bagType = gift.ChestReward().Id;
  const auto analytics = _shop->Hub->Services->Analytics;
  const auto report = [analytics, bagType, gift](const MetagameBagPrize& prize) {
    Report(*analytics, gift);
    analytics->ClaimFreeGift(0, 0, "", bagType);
    analytics->OpenPendingBag(prize, "ShopFreeGift", /*isCredited=*/false);
  };
  // Captures nothing on purpose: a coroutine lambda's captures live in the lambda object, which
  // may be gone when the coroutine resumes. Parameters taken by value are kept in the coroutine's
  // frame.
  const auto claim = [](std::shared_ptr<metagame::MetagameShopClient> client, std::string id,
                        auto report) -> core::Task<MetagameBagPrize> {
    const std::optional<MetagameBagPrize> prize = co_await client->BuyGiftPackWithId(id);
    // value() throws if the answer contains no prize, so nothing is reported then and the
    // dereference below is never reached empty.
    report(prize.value());
    co_return *prize;
  };
  const std::function<core::Task<MetagameBagPrize>()> collect =
      [claim, client = _shop->Client, dealId, report] { return claim(client, dealId, report); };
  const core::Task<> opening = _shop->Hub->Hub->ShowBagOpening({bagType, bagType}, collect, position);
  co_await opening;
}

// Coins and gems alone fly to the wallet at once. Anything else is presented first.
core::Task<> ShopRewards::ShowGift(PackReward gift, core::Vector2 position) {
  const HubRef hub = _shop->Hub;
  // Compares the number of rewards with the number of currencies. Coins and gems give 2 > 2, which
  // is false, so they fly; with a card added, 3 > 2 selects the full presentation.
  if (gift.ConvertToNewRewardsModel().size() > size_t(gift.HasHardCurrency()) + gift.HasSoftCurrency()) {
    const auto rewards = core::Make<RewardHandler>(hub->Services);
    rewards->Bind(*hub->Hub, hub->Wallet, position);
    const core::Task<> shown =
        rewards->ShowRewards({.PackReward = std::move(gift)}, metagame::RewardOrigin::Purchase);
    // The handler is a local, so waiting here keeps it alive until the presentation has ended.
    co_await shown;
    co_return;
  }
  hub->Wallet->ShowGains(gift.SoftCurrency, gift.HardCurrency, position);
}

}  // namespace ui
