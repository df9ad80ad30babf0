#include "ui/screens/mainhub/popups/offer_popups.h"

#include "assets/factories/asset_loader.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/offers/offer_info.h"
#include "ui/screens/offers/pending_orders.h"

namespace ui {

using metagame::HookType;
using metagame::MetagamePlayerShopCache;

static MetagamePlayerShopCache& ShopOf(const HubContext& hub) {
  return *hub.Services->Caches->PlayerShopCache;
}

bool IsAnyOrderPending(const HubContext& hub) { return ShopOf(hub).HasPendingOrder(); }

void ShowPendingOrders(const HubContext& hub, core::Completion finished) {
  const core::Ref<ViewController> screen = hub.Hub;
  PresentPendingOrders(screen, hub.Services, hub.Wallet).Then([finished] { finished.Finish(); });
}

bool IsAutomaticOfferDue(const HubContext& hub) {
  return hub.Services->Caches->PlayerCache->IsShopUnlocked() && !ShopOf(hub).HasSeenAllAutomaticOfferPopups();
}
bool IsIntrusiveOfferDue(const HubContext& hub) {
  return hub.Services->Caches->PlayerCache->IsShopUnlocked() && !ShopOf(hub).HasSeenAllIntrusiveOfferPopups();
}

// The first that he can buy, hasn't seen yet, and whose look is there. Otherwise the completion is dropped.
static void ShowFirst(const HubContext& hub, HookType hook, core::Completion finished) {
  MetagamePlayerShopCache& shop = ShopOf(hub);
  const int32_t matches =
      hub.Services->Configuration->RemoteConfiguration().MinimumMatchesToShowAutomaticPopupOffers;
  if (hub.Services->Caches->PlayerCache->TotalMatches() < matches) return;
  const bool isIntrusive = hook == HookType::Intrusive;
  using Offers = MetagamePlayerShopCache::ShownOffers;
  const std::pair<Offers, bool> lists[] = {{isIntrusive ? Offers() : shop.SpecialOffers(), false},
                                           {shop.RemoteOffers(), true},
                                           {isIntrusive ? Offers() : shop.ArenaOffers(), false},
                                           {isIntrusive ? Offers() : shop.DynamicRewardOffers(), true}};
  for (const auto& [offers, needsHook] : lists) {
    const auto offer = std::ranges::find_if(offers, [&](const auto& offer) {
      return offer->CanPurchase(*hub.Services->Clock) && (!needsHook || offer->Metadata.HasHook(hook)) &&
             !shop.HasSeenOfferPopup(offer->UniqueId);
    });
    if (offer == offers.end()) continue;
    const auto loader = core::Make<assets::AssetLoader>(hub.Services->AssetBundleLibrary);
    if (!loader->AreAssetsLoaded((*offer)->Metadata.Customization.Asset)) continue;
    shop.SeenOfferPopup((*offer)->UniqueId);
    hub.Hub->PresentViewController(CreateOfferInfoViewController(hub.Services, *offer, hub.Wallet,
                                                                 "MainScreenForced", std::move(finished)));
    return;
  }
}

void ShowAutomaticOffer(const HubContext& hub, core::Completion finished) {
  ShowFirst(hub, HookType::Automatic, std::move(finished));
}
void ShowIntrusiveOffer(const HubContext& hub, core::Completion finished) {
  ShowFirst(hub, HookType::Intrusive, std::move(finished));
}

}  // namespace ui
