#include "ui/screens/mainhub/popups/piggy_bank_popups.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/champion_badge.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/rewards/player_rewarder.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "metagame/shop/piggy_bank.h"
#include "net/metagame/failure.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/offers/champion_badge_popup.h"
#include "ui/screens/offers/coins_piggy_bank_popup.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/piggy_bank_popup.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/screens/rewards/bag_open_screen.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

using metagame::MetagamePiggyBankConfig;

// The popup

// Lets the player read how the bank fills, then calls `showAgain`.
static void ExplainThenShowAgain(const HubContext& hub,
                                 const std::shared_ptr<PiggyBankPopupViewController>& popup,
                                 std::function<void(const HubContext&)> showAgain) {
  popup->TView().Own(
      popup->OnInfoClicked.Add([hub = HubRef(&hub), self = core::Ref<PiggyBankPopupViewController>(popup),
                                showAgain = std::move(showAgain)] {
        self->Close([hub, showAgain] {
          if (!hub) return;
          const auto guide = CreatePiggyBankTutorialPopupViewController();
          guide->TView().Own(guide->Closed.Add([hub, showAgain] {
            if (hub) showAgain(*hub);
          }));
          hub->Hub->PresentViewController(guide);
        });
      }));
}

void ShowPiggyBankOffer(const HubContext& hub, std::string location, core::Completion finished) {
  const auto popup = CreatePiggyBankPopupViewController(hub.Services, hub.Wallet, location);
  popup->TView().Own(popup->Purchased.Add(
      [hub = HubRef(&hub), self = core::Ref<PiggyBankPopupViewController>(popup), location, finished] {
        if (!hub) return;
        const core::Vector3 at = self->TView().GetTransform().Position();
        BuyPiggyBank(hub, location, {at.x, at.y}, self).Then([finished] {
        });  // `finished` is held until the bank has been opened
      }));
  ExplainThenShowAgain(hub, popup, [location, finished](const HubContext& hub) {
    ShowPiggyBankOffer(hub, location, finished);
  });
  hub.Hub->PresentViewController(popup);
}

bool IsPiggyBankDue(const HubContext& hub) {
  return hub.Services->Caches->PiggyBankCache->ShouldTriggerAutomaticPopup();
}
void ShowFullPiggyBank(const HubContext& hub, core::Completion finished) {
  ShowPiggyBankOffer(hub, "Automatic", std::move(finished));
}

// Opening the bank

static core::Task<> Leave(core::Ref<PiggyBankPopupViewController> popup) {
  core::CompletionSource<> left;
  const core::Task<> leaving = left.GetTask();
  popup->Close([left = std::move(left)] { left.Complete(); });
  return leaving;
}

// Returns nullopt if the back end refused. The player then gets the gems back.
static core::Task<std::optional<metagame::MetagameBagPrize>> OpenBank(Services services,
                                                                      std::string location) {
  const auto caches = services->Caches;
  const auto player = caches->PlayerCache;
  const auto bank = caches->PiggyBankCache;
  const auto analytics = services->Analytics;
  const int32_t cost = bank->GetCostToOpen(), percentFull = bank->GetPercentageFull();
  const int64_t remaining = bank->GetRemainingTimeToExpire();
  const int32_t gems = player->HardCurrency();
  const int64_t coins = player->SoftCurrency();
  player->RemoveHardCurrency(cost);
  metagame::MetagamePiggyBankClient client(services->ClientQueue, bank, services->RewardClaimer);
  const core::Task<metagame::OpenPiggyBankResponse> opening = client.Open();
  co_await opening.Ended();
  if (opening.IsCancelled() || !services) co_return std::nullopt;
  if (opening.HasFailed()) {
    const std::string code = net::CodeOf(opening);
    player->AddHardCurrency(cost);
    analytics->PiggyBankClick("popup", location, false, code);
    ShowToast(services, "generic_error", {code});
    co_return std::nullopt;
  }
  const metagame::MetagameBagPrize prize = opening.Get().Prizes;
  analytics->PiggyBankClickSuccess("popup", location, percentFull, cost);
  analytics->PiggyBankBuy("popup", location, percentFull, cost);
  analytics->OpenPiggyBank(location, prize.Items, coins, gems, cost, percentFull, remaining);
  analytics->GemsVariation(player->HardCurrency() - gems, "PiggyBank");
  if (prize.SoftCurrency() > 0) analytics->CoinsVariation(prize.SoftCurrency(), "PiggyBank");
  co_return prize;
}

static core::Task<std::optional<metagame::MetagameBagPrize>> OpenOnScreen(HubRef hub, std::string location) {
  const std::string type(MetagamePiggyBankConfig::BagType);
  const BagScreen screen(hub->Services, *hub->Hub, {.AssetBagType = type});
  const auto opening = OpenBank(hub->Services, std::move(location));
  std::optional<metagame::MetagameBagPrize> prize = co_await opening;
  if (!prize || !hub) co_return std::nullopt;
  BagOpenViewController::Options options{.IsUpdatedCache = true, .ShowLeagueRewards = false};
  const auto showing = screen->ShowPrize(*prize, std::move(options));
  co_return co_await showing;
}

core::Task<> BuyPiggyBank(HubRef hub, std::string location, core::Vector2 origin,
                          core::Ref<PiggyBankPopupViewController> popup) {
  const Services services = hub->Services;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  const int32_t missing = caches.PiggyBankCache->GetCostToOpen() - caches.PlayerCache->HardCurrency();
  if (missing > 0) {
    services->Analytics->PiggyBankClick("popup", location, false, "NotEnoughGems");
    const core::Ref<ViewController> over =
        popup ? core::Ref<ViewController>(popup) : core::Ref<ViewController>(hub->Hub);
    const GemsPromotion promotion{.MissingGems = missing, .Location = "Shop"};
    const core::Task<bool> offer = OfferGems(over, services, promotion, hub->Wallet);
    co_await offer;  // afterwards, the player has to tap again
    co_return;
  }
  if (popup) co_await Leave(popup);
  if (!hub) co_return;
  hub->Hub->DisplayScreens(false);
  const auto opening = OpenOnScreen(hub, std::move(location));
  co_await opening.Ended();
  if (!hub) co_return;
  hub->Hub->DisplayScreens(true);
  if (!opening.HasSucceeded() || !opening.Get()) co_return;
  hub->Wallet->ShowGains(opening.Get()->SoftCurrency(), opening.Get()->HardCurrency, origin);
}

// Opening the bank for money

bool IsPiggyBankContextualOfferDue(const HubContext& hub) {
  const auto caches = hub.Services->Caches;
  const metagame::MetagamePiggyBankCache& bank = *caches->PiggyBankCache;
  return caches->PlayerShopCache->ShouldDisplayPiggyBankContextualOffer(bank.Current().Level) &&
         bank.CanTriggerPiggyBankPopup() && bank.IsFull();
}

static core::Task<> ShowContents(HubRef hub, metagame::ClaimedReward reward, core::Completion) {
  const auto rewards = core::Make<RewardHandler>(hub->Services);
  rewards->Bind(*hub->Hub, hub->Wallet);
  const core::Task<> showing = rewards->ShowRewards(std::move(reward), metagame::RewardOrigin::Purchase);
  co_await showing.Ended();
}

void ShowPiggyBankContextualOffer(const HubContext& hub, core::Completion finished) {
  const Services services = hub.Services;
  const auto shop = services->Caches->PlayerShopCache;
  // The player's bank may have changed since the offer became due.
  const std::string sku(services->Caches->PiggyBankCache->GetIAPByPiggyBankLevel()),
      location = "MainScreenForced";
  const auto popup =
      CreatePiggyBankPopupViewController(services, hub.Wallet, location, PiggyBankPopupMode::Offer);
  shop->MarkPiggyBankOfferSeen(services->Caches->PiggyBankCache->Current().Level);
  const std::string type(MetagamePiggyBankConfig::BagType);
  const auto purchase = std::make_shared<BasicPurchaseHandler>(
      services, BasicPurchaseHandler::Product{sku, type, type}, DescribePiggyBank(services, sku, location));
  const core::Ref<PiggyBankPopupViewController> self(popup.get());
  PiggyBankPopupView& view = popup->TView();
  view.Own(popup->Purchased.Add([self, purchase] {
    purchase->SetImpressionId(self->ImpressionId());
    purchase->RequestPurchase();
  }));
  view.Own(purchase->Failed.Add([self] { self->HidePurchaseLoading(); }));
  view.Own(purchase->Succeeded.Add([self, hub = HubRef(&hub), finished](const auto& bought) {
    self->Close([hub, finished, reward = bought.Reward] {
      if (hub) ShowContents(hub, reward, finished).Forget();
    });
  }));
  ExplainThenShowAgain(hub, popup, [finished](const HubContext&) {});  // this offer isn't shown again
  hub.Hub->PresentViewController(popup);
}

// Coins

bool IsCoinsPiggyBankDue(const HubContext& hub) {
  return hub.Services->Configuration->RemoteConfiguration().CoinsPiggyBank.Enabled &&
         hub.Services->Caches->ChampionBadgeCache->HasBadge();
}

void ShowCoinsPiggyBank(const HubContext& hub, core::Completion finished) {
  const auto popup = CreateCoinsPiggyBankPopupViewController(hub.Services, hub.Wallet);
  popup->TView().Own(popup->Closed.Add([finished] { finished.Finish(); }));
  hub.Hub->PresentViewController(popup);
}

bool IsChampionBadgeDue(const HubContext& hub) {
  return hub.Services->Caches->ChampionBadgeCache->ShouldShowChampionBadgePopup();
}

void ShowChampionBadge(const HubContext& hub, core::Completion finished) {
  const auto popup = CreateChampionBadgePopupViewController(hub.Services, hub.Wallet, "MainScreenForced");
  popup->TView().Own(popup->Closed.Add([finished] { finished.Finish(); }));
  hub.Hub->PresentViewController(popup);
}

}  // namespace ui
