/*
 * Chooses which offers greet the player on the hub and presents them, along with orders still
 * pending. Shop offers go through ShowFirst, which searches several lists; offers for a new
 * character and rolling offers have a search of their own, shared by their rule, their Show and
 * their MarkSeen. What has been seen is kept in the shop and rolling offer caches, while the
 * session's requests limit rolling and double loss offers. The completion travels with the popup
 * and is finished when it closes; where nothing can be shown, it is let go.
 */
#include "ui/screens/mainhub/popups/offer_popups.h"

#include "assets/factories/asset_loader.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/log.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/one_time_offer_cache.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/mainhub/popups/piggy_bank_popups.h"
#include "ui/screens/offers/double_loss_offer.h"
#include "ui/screens/offers/offer_info.h"
#include "ui/screens/offers/pending_orders.h"
#include "ui/screens/offers/rolling_offer_assets.h"
#include "ui/screens/offers/rolling_offer_popup.h"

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
  // Only says that offers may still be shown, not that there is one. ShowAutomaticOffer may
  // therefore find nothing and end at once, upon which the pool tries its next trigger.
  return hub.Services->Caches->PlayerCache->IsShopUnlocked() && !ShopOf(hub).HasSeenAllAutomaticOfferPopups();
}
bool IsIntrusiveOfferDue(const HubContext& hub) {
  return hub.Services->Caches->PlayerCache->IsShopUnlocked() && !ShopOf(hub).HasSeenAllIntrusiveOfferPopups();
}

// New players aren't shown offers that they haven't asked for.
static bool HasPlayedEnough(const HubContext& hub) {
  // The minimum itself is enough: if it is 10, a player with 9 matches sees nothing and one with
  // 10 does.
  return hub.Services->Caches->PlayerCache->TotalMatches() >=
         hub.Services->Configuration->RemoteConfiguration().MinimumMatchesToShowAutomaticPopupOffers;
}

// Shows the first offer that the player can buy and hasn't seen, and whose assets are loaded. Returns false
// if there is none.
static bool ShowFirst(const HubContext& hub, HookType hook, core::Completion finished) {
  if (!HasPlayedEnough(hub)) return false;
  MetagamePlayerShopCache& shop = ShopOf(hub);
  const bool isIntrusive = hook == HookType::Intrusive;
  using Offers = MetagamePlayerShopCache::ShownOffers;
  // The order of the lists is the order of preference. For the automatic hook all four are
  // searched, and remote and dynamic reward offers must carry that hook. For the intrusive hook
  // three lists are left empty, so only remote offers that carry it remain.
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
    // Each list puts forward one candidate. If its assets aren't loaded, the search moves on to
    // the next list, and the offer stays unseen so that it can come another time.
    if (!loader->AreAssetsLoaded((*offer)->Metadata.Customization.Asset)) continue;
    // Marked before it is presented, under the same id that the search above tests.
    shop.SeenOfferPopup((*offer)->UniqueId);
    // The completion is moved only on the path that returns, so later turns of the loop still have
    // it.
    hub.Hub->PresentViewController(CreateOfferInfoViewController(hub.Services, *offer, hub.Wallet,
                                                                 "MainScreenForced", std::move(finished)));
    return true;
  }
  return false;
}

void ShowAutomaticOffer(const HubContext& hub, core::Completion finished) {
  ShowFirst(hub, HookType::Automatic, std::move(finished));
}
void ShowIntrusiveOffer(const HubContext& hub, core::Completion finished) {
  // ShowFirst gets a copy of the completion, because the piggy bank's offer needs it if no other
  // offer is shown. The minimum number of matches is checked inside ShowFirst and doesn't hold
  // back the piggy bank.
  if (!ShowFirst(hub, HookType::Intrusive, finished) && IsPiggyBankContextualOfferDue(hub))
    ShowPiggyBankContextualOffer(hub, std::move(finished));
}

// For a new character

static std::shared_ptr<const metagame::Offer> FindCharacterUnlockedOffer(const HubContext& hub) {
  const auto offers = ShopOf(hub).RemoteOffers();
  const auto found = std::ranges::find_if(offers, [&](const auto& offer) {
    return offer->ContentType() == metagame::OfferContentType::CharacterUnlockedOffer &&
           offer->CanPurchase(*hub.Services->Clock) && !ShopOf(hub).HasSeenOfferPopup(offer->Id);
  });
  return found == offers.end() ? nullptr : *found;
}

bool IsCharacterUnlockedOfferDue(const HubContext& hub) { return FindCharacterUnlockedOffer(hub) != nullptr; }

void MarkCharacterUnlockedOfferSeen(const HubContext& hub) {
  // Marks all offers of this kind, even those that can't be bought now, so that none turns up
  // later. Showing marks just the one shown, so another can follow on a later return home.
  for (const auto& offer : ShopOf(hub).RemoteOffers())
    if (offer->ContentType() == metagame::OfferContentType::CharacterUnlockedOffer)
      ShopOf(hub).SeenOfferPopup(offer->Id);
}
void ShowCharacterUnlockedOffer(const HubContext& hub, core::Completion finished) {
  // Not tested for null: IsCharacterUnlockedOfferDue must have returned true just before.
  const auto offer = FindCharacterUnlockedOffer(hub);
  ShopOf(hub).SeenOfferPopup(offer->Id);
  hub.Hub->PresentViewController(CreateOfferInfoViewController(hub.Services, offer, hub.Wallet,
                                                               "MainScreenForced", std::move(finished)));
}

// Rolling offers

static std::shared_ptr<metagame::RollingOffer> FindRollingOffer(const HubContext& hub) {
  const metagame::MetagameRollingOfferCache& cache = *hub.Services->Caches->RollingOfferCache;
  // The cache returns the offers by priority, so the first unseen one is the most important. Null
  // means that all have been seen or that there are none.
  const auto offers = cache.GetPrioritizedOffersByHook(HookType::Automatic);
  const auto found =
      std::ranges::find_if(offers, [&](const auto& offer) { return !cache.HasSeen(offer->Id); });
  return found == offers.end() ? nullptr : *found;
}

bool IsRollingOfferDue(const HubContext& hub) {
  return !hub.Popups->Requested.RollingOfferPresented && HasPlayedEnough(hub) && FindRollingOffer(hub) &&
         hub.Services->Configuration->RemoteConfiguration().RollingOfferConfiguration.Enabled;
}

void MarkRollingOfferSeen(const HubContext& hub) {
  // Needs an unseen offer, which IsRollingOfferDue has made sure of. Only the first is marked; the
  // others stay unseen.
  hub.Services->Caches->RollingOfferCache->MarkSeen(FindRollingOffer(hub)->Id);
}
void ShowRollingOffer(const HubContext& hub, core::Completion finished) {
  ShowRollingOfferPopup(hub, FindRollingOffer(hub), "MainScreenForced", std::move(finished));
}

// Takes its parameters by value, because the coroutine goes on after its caller has returned and
// references could be gone by then.
static core::Task<> LoadAndShow(HubRef hub, std::shared_ptr<metagame::RollingOffer> offer,
                                std::string location, core::Completion finished) {
  const auto assets = core::Make<RollingOfferAssetsFactory>(hub->Services->AssetBundleLibrary);
  const core::Task<bool> loading = assets->LoadBundleAsync(hub->Token);
  // Waits for the end of the load, not for its result. Whether it worked is judged below by the
  // bundle being there.
  co_await loading.Ended();
  // The hub may have closed during the load, so it has to be tested before it is used again.
  if (!hub || loading.IsCancelled()) co_return;
  if (!assets->IsBundleDownloaded()) {
    logging::Error("Rolling offer asset bundle failed to load for the popup of {id}", {offer->Id});
    co_return;
  }
  const auto popup =
      CreateRollingOfferViewController(hub->Services, std::move(offer), hub->Wallet, std::move(location));
  popup->TView().Own(popup->Closed.Add([finished] { finished.Finish(); }));
  hub->Hub->PresentViewController(popup);
}

void ShowRollingOfferPopup(const HubContext& hub, std::shared_ptr<metagame::RollingOffer> offer,
                           std::string location, core::Completion finished) {
  const auto library = hub.Services->AssetBundleLibrary;
  // If the bundle has yet to be downloaded, the load is started and nothing is shown.
  // RollingOfferPresented stays false, so the offer can still come later in the session.
  if (library->WillNeedDownload(RollingOfferAssetsFactory::kBundleName)) {
    library->LoadAssetBundle(RollingOfferAssetsFactory::kBundleName, assets::BundleLoadIntent::ByDemand)
        .Forget();
    return;
  }
  // Set before the load starts, so that IsRollingOfferDue doesn't let a second rolling offer
  // through while this one is loading.
  hub.Popups->Requested.RollingOfferPresented = true;
  LoadAndShow(&hub, std::move(offer), std::move(location), std::move(finished)).Forget();
}

// After two defeats

bool IsDoubleLossOfferDue(const HubContext& hub) {
  return hub.Popups->Requested.DoubleLossOffer && hub.Services->Caches->OneTimeOfferCache->HasValidOffer();
}

void ShowDoubleLossOffer(const HubContext& hub, core::Completion finished) {
  // Reset before the popup opens, so that two defeats lead to one offer. The next one needs a new
  // request.
  hub.Popups->Requested.DoubleLossOffer = false;
  const auto popup = CreateDoubleLossOfferViewController(hub.Services, hub.Wallet);
  // The popup's view owns the subscription, which therefore lasts as long as the view and needs no
  // cleaning up here.
  popup->TView().Own(popup->Closed.Add([finished] { finished.Finish(); }));
  hub.Hub->PresentViewController(popup);
}

}  // namespace ui
