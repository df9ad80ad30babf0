/*
 * Spends coins, gems or wildcards on a card and keeps the screen around it in step. UpgradeCard
 * prices the next level, settles a coin shortfall with the player, takes a picture of the card,
 * and then hands payment and upgrade to Upgrade. After that it opens the celebration over the
 * calling screen and redraws what lies behind it. BuyCopies only checks whether the purchase can
 * be offered and leaves the rest to a popup. Both work on the shared caches, so values read before
 * a wait must be read again after it.
 */
#include "ui/screens/cards/card_purchases.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/metagame_purchase_broker.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/framework/present_until_closed.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/cards/buy_with_wildcards.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/cards/upgrade_currency.h"
#include "ui/screens/cards/upgrade_item.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/shop/buy_coins_popup.h"

namespace ui {

using Lacking = metagame::MetagamePurchaseBroker::CurrencyValues;

namespace {

void Refresh(const CardPurchase& purchase) {
  if (purchase.Refresh) purchase.Refresh();
}

// Takes `before` by value because it sets the level cap on the card and then moves it into the
// screen. The caller must take that picture before the upgrade, while `nextLevel` is the level
// after it, so that the screen can show both.
core::Task<> Celebrate(const Services& services, const CardPurchase& purchase, ItemCardInfo before,
                       int32_t nextLevel) {
  const metagame::ItemConfig& item = services->Configs->ItemsConfig->GetItemConfig(purchase.ItemId);
  SetCharacterCap(services, before, purchase.LevelCap);
  const auto screen = CreateUpgradeItemViewController(
      services, purchase.Wallet, std::move(before),
      services->ItemAttributeFactory->GetItemRelevantAttributes(item, nextLevel));
  return PresentUntilClosed(purchase.Over, screen);
}

// Waits for the upgrade first, so nothing is reported until it has ended. The parameters are
// copies because the caller forgets this task and may return while it is still running.
core::Task<> Report(Services services, CardPurchase purchase, core::Task<> upgrading, int32_t coins,
                    int32_t gems) {
  co_await upgrading;
  analytics::RudaraAnalytics& analytics = *services->Analytics;
  analytics.BuyUpgrade(purchase.ItemId, coins, gems, purchase.Location, purchase.More);
  analytics.UpgradeCard(purchase.ItemId, coins, gems);
  // Spending is reported as a negative change: 300 coins give -300. A currency that wasn't used is
  // left out.
  if (coins > 0) analytics.CoinsVariation(-coins, "UpgradeCard");
  if (gems > 0) analytics.GemsVariation(-gems, "UpgradeCard");
}

// A new player's first upgrade is a step of a tutorial: the back end learns of it through that step alone.
void Upgrade(const Services& services, const CardPurchase& purchase, int32_t coins, int32_t gems) {
  constexpr auto lesson = metagame::Tutorials::V2MetagameUpgradeTutorial;
  const std::string& id = purchase.ItemId;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  // All three must hold: the tutorial's racket, this tutorial as the current one, and its step 1.
  // Upgrading another card meanwhile takes the normal path.
  const bool isLesson = id == metagame::TutorialExtensions::TUTORIAL_RACKET &&
                        caches.TutorialCache->GetCurrentOnboardingTutorial() == lesson &&
                        caches.TutorialCache->GetTutorialStep(lesson) == 1;
  if (!isLesson) {
    Report(services, purchase, CreateItemClient(services)->UpgradeItem(id, gems > 0), coins, gems).Forget();
    return;
  }
  // No item client is called on this path, so the payment and the new level are entered in the
  // caches here. UpgradeCard reads the level as soon as this function returns.
  caches.PlayerShopCache->Pay({.SoftCurrency = coins}, gems > 0);
  caches.PlayerInventoryCache->UpgradeItem(id);
  services->Analytics->TutorialUpgradeRacket(id, coins, 0);
  CreateTutorialClient(services)->FinishTutorialUpgradeRacketStep().Forget();
}

}  // namespace

// The parameters are copies that live in the coroutine, so `id` and the lambdas can refer to them
// across every wait.
core::Task<bool> UpgradeCard(Services services, CardPurchase purchase) {
  const std::string& id = purchase.ItemId;
  const auto caches = services->Caches;
  const metagame::PlayerInventoryCache& inventory = *caches->PlayerInventoryCache;
  const metagame::MetagamePurchaseBroker broker(caches->PlayerCache, caches->PlayerShopCache,
                                                caches->PlayerTokensCache);
  if (!inventory.IsUpgradeAvailable(id)) co_return false;
  const auto priceNow = [&] {  // read anew each time: the level, and with it the price, may change meanwhile
    return services->Configs->ItemsConfig->GetItemConfig(id)
        .MetagameInfo.GetMetagameItemUpgradeInfo(inventory.GetPlayerItemInfo(id)->Level)
        .SoftCurrencyCost;
  };

  int32_t coins = priceNow(), gems = 0;
  // If coins are short, `lacking` holds the split that replaces the price. With Coins 700 and
  // GemsCost 6, the player pays 700 coins and 6 gems, and the reports carry the same two numbers.
  if (!broker.HasSoftCurrency(coins)) {
    const Lacking lacking = broker.CalculateCurrencyValues(coins);
    const auto cancel = [&](const char* reason) {
      services->Analytics->CancelBuyUpgrade(id, lacking.Coins, lacking.GemsCost, reason, purchase.Location,
                                            purchase.More);
      services->Analytics->CancelUpgradeCard(id, lacking.Coins, lacking.GemsCost, reason);
    };
    const core::Task<bool> asking = AskToReplaceCoins(purchase.Over, lacking, purchase.Wallet);
    const bool wantsThem = co_await asking;
    if (!wantsThem) {
      cancel("RejectBuyWithGems");
      co_return false;
    }
    // While the question was open, the screen may have closed or the card may have been upgraded
    // elsewhere. The split was calculated for the old price, so it is only used if the price is
    // still the same.
    if (!purchase.Over || !inventory.IsUpgradeAvailable(id) || priceNow() != coins) co_return false;
    if (!broker.HasHardCurrency(lacking.GemsCost)) {
      cancel("NotEnoughGems");
      // Offers just the difference: with a cost of 40 gems and 25 owned, 15 are missing. Whatever
      // comes of the offer, this attempt ends with false and the player has to start the upgrade
      // again.
      const core::Task<bool> offering =
          OfferGems(purchase.Over, services,
                    {.MissingGems = lacking.GemsCost - caches->PlayerCache->HardCurrency(),
                     .Location = purchase.GemsLocation.empty() ? purchase.Location : purchase.GemsLocation,
                     .Reason = "GemsPromotionForItemUpgrade"},
                    purchase.Wallet);
      co_await offering.Ended();
      co_return false;
    }
    coins = lacking.Coins;
    gems = lacking.GemsCost;
  }

  // Must come before Upgrade, which changes the level that PlayerCard reads.
  const ItemCardInfo before = PlayerCard(services, id);
  Upgrade(services, purchase, coins, gems);
  const core::Task<> celebrating =
      Celebrate(services, purchase, before, inventory.GetPlayerItemInfo(id)->Level);
  // Redraws before waiting, so the cards behind the celebration don't keep their old level until
  // it closes.
  Refresh(purchase);
  co_await celebrating.Ended();
  co_return true;
}

void BuyCopies(const Services& services, CardPurchase purchase, bool useGems) {
  const UpgradeCurrencyViewData data = CreateUpgradeCurrencyViewData(services, purchase.ItemId);
  // The first problem found wins. Without any wildcards the player is told to collect some, even
  // if the card couldn't take copies anyway. For gems only the availability counts here.
  const char* const problem = useGems ? (data.GemsInfo.AvailableToBuy ? nullptr : "gems_upgrade_before")
                              : data.WildCardInfo.Amount < 1      ? "wildcards_collect_wildcards"
                              : !data.WildCardInfo.AvailableToBuy ? "wildcards_upgrade_before"
                                                                  : nullptr;
  if (problem) return ShowToast(services, problem);
  const auto popup =
      CreateBuyWithWildcardsViewController(services, purchase.Wallet, purchase.ItemId, useGems);
  // The handler holds its own copy of `purchase`, since this function returns while the popup is
  // still open.
  popup->TView().Own(popup->PurchaseCompleted.Add([purchase] { Refresh(purchase); }));
  purchase.Over->PresentViewController(popup);
}

}  // namespace ui
