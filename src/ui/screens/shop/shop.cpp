#include "ui/screens/shop/shop.h"

#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "configuration/volatile_preferences.h"
#include "foundation/client/game_monitor.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/card_trade_cache.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "metagame/shop/metagame_shop_client.h"
#include "metagame/shop/piggy_bank.h"
#include "metagame/shop/premium.h"
#include "metagame/shop/rolling_offer.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/hub_tabs.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/scene/hub_scene.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"
#include "ui/screens/shop/shop_impressions.h"
#include "ui/screens/shop/shop_purchases.h"
#include "ui/screens/shop/shop_rewards.h"
#include "ui/screens/shop/shop_sections.h"
#include "ui/screens/shop/trades.h"

namespace ui {

bool ShopContext::IsStockExpired() const { return Hub->Services->Caches->PlayerShopCache->Expired(); }

ShopViewController::ShopViewController(const HubRef& hub)
    : TabBarItemViewController(ShopView::Create(
          hub->Services->Configuration->RemoteConfiguration().CustomLocalizationKeys.ShopSeasonalTabName)),
      _context(core::Make<ShopContext>()),
      _hub(hub) {
  _context->Hub = hub;
  _context->Tab = this;
  _context->Client = CreateShopClient(hub->Services);
  _context->Impressions = core::Make<ShopImpressions>();
  _context->Purchases = core::Make<ShopPurchases>(_context);
  _context->Rewards = core::Make<ShopRewards>(_context);
  _context->CardTrade = core::Make<MaxedCardTrade>(_context);
  _context->StringTrade = core::Make<StringTrade>(_context);
  _context->Sections = core::Make<ShopSections>(_context);
  const configuration::RemoteConfiguration& remote = hub->Services->Configuration->RemoteConfiguration();
  TView().UpdateStoreScrollsConfigs(remote.StoreScrollingConfiguration);
  TView().Updated.Add<&ShopViewController::Update>(this);
  TView().TabClicked.Add<&ShopViewController::ChangeTo>(this);
  TView().ScrollingChanged.Add<&ShopViewController::OnScrollingChanged>(this);
  _shopChanged = hub->Services->Caches->PlayerShopCache->AddCacheObserverCallback(
      [this](const auto&) { UpdateTabItemView(); });
}

ShopViewController::~ShopViewController() = default;

ShopRef ShopViewController::Context() const { return _context; }

void ShopViewController::PresentImplementation() {
  _hub->Services->OpenViewMonitor->Start(std::exchange(_hasOpenedBefore, true) ? "Shop" : "ShopCold");
  _isOpening = true;
  TabBarItemViewController::PresentImplementation();
}

void ShopViewController::Present() {
  const Services& services = _hub->Services;
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  _isPresented = true;
  services->FpsMonitor->Start("Shop");
  services->Analytics->StartMarker("ShopView");
  _context->Impressions->BeginVisit();
  caches.PlayerShopCache->SeenShop();
  caches.PlayerShopCache->SeenShopOffers(_tab);
  UpdateTabItemView();
  _hub->Scene->Camera().SetCameraActive(false);
  _hub->Wallet->SetDarkBackground();
  _hub->Wallet->TryShowTokensBalance();

  UpdateTabsBar();
  _context->Sections->Refresh();
  TView().ScrollToBeginning();

  // However much changes in a frame, the sections are refreshed only once.
  const auto observe = [this](const auto& cache) {
    _observing.push_back(
        cache->AddCacheObserverCallback([this](const auto&) { RefreshSoon(); }, /*addOnly=*/true));
  };
  observe(caches.PlayerShopCache);
  observe(caches.PlayerInventoryCache);
  observe(caches.PlayerBoosterInventoryCache);
  observe(caches.PiggyBankCache);
  observe(caches.PremiumCache);
  observe(caches.RollingOfferCache);
  observe(caches.SeasonCache);
  observe(caches.MaxedCardTradeCache);
  observe(caches.StringsTradeCache);
  _observing.push_back(
      configuration::VolatilePreferences::Current().IapStatusUpdated.Add([this](bool) { RefreshSoon(); }));
  const auto analytics = services->Analytics;
  _observing.push_back(_hub->Hub->ViewControllerPresented.Add([this, analytics](const ViewController&) {
    OnScrollingChanged(false);
    analytics->StopMarker("ShopView");
  }));
  _observing.push_back(_hub->Hub->ViewControllerDismissed.Add([this, analytics](const ViewController&) {
    analytics->StartMarker("ShopView");
    Refresh();      // what the closed screen has sold mustn't show for even a frame
    RefreshSoon();  // caches may still change after the closing
  }));
}

void ShopViewController::Dismiss() {
  if (!std::exchange(_isPresented, false)) return;
  const Services& services = _hub->Services;
  _observing.clear();
  _awaited.reset();
  _context->Sections->Dismiss();
  _context->Impressions->EndVisit();
  OnScrollingChanged(false);
  services->Analytics->StopMarker("ShopView");
  services->OpenViewMonitor->Complete();
  services->FpsMonitor->Complete();
  _hub->Wallet->SetLightBackground();
  _hub->Wallet->TryHideTokensBalance();
  if (_hub->Scene) _hub->Scene->Camera().SetCameraActive(true);
}

void ShopViewController::TransitionExit(std::function<void()> onCompleteCallback) {
  ShowTab(Tab::Default);  // for the next visit; unlike ChangeTo, doesn't mark the offers as seen
  onCompleteCallback();
}

void ShopViewController::Update() {
  _context->Impressions->SendNext();
  if (std::exchange(_isOpening, false)) _hub->Services->OpenViewMonitor->Complete();
  if (std::exchange(_isStale, false)) Refresh();
}

void ShopViewController::Refresh() {
  UpdateTabsBar();
  _context->Sections->Refresh();
  if (_awaited && _context->Sections->Find(*_awaited)) ScrollTo(*_awaited, true);
}

// Once there are no seasonal offers, the bar stays hidden until the hub is created again.
void ShopViewController::UpdateTabsBar() {
  _hasTabsBar = _hasTabsBar && HasSeasonalOffers();
  TView().ShowTabsBar(_hasTabsBar);
  if (!_hasTabsBar) ChangeTo(Tab::Default);
}

bool ShopViewController::HasSeasonalOffers() const {
  const auto& shop = _hub->Services->Caches->PlayerShopCache;
  return !shop->AvailableOffersWithHook(metagame::HookType::Store, Tab::Seasonal).empty();
}

void ShopViewController::ChangeTo(Tab tab) {
  if (_tab == tab) return;
  ShowTab(tab);
  _hub->Services->Caches->PlayerShopCache->SeenShopOffers(tab);
  UpdateTabItemView();
}

void ShopViewController::ShowTab(Tab tab) {
  if (std::exchange(_tab, tab) == tab) return;
  _awaited.reset();
  OnScrollingChanged(false);
  TView().ShowTab(tab);
  _context->Sections->Show(tab);
  TView().ScrollToBeginning();
}

void ShopViewController::ScrollTo(Section section, bool atOnce) {
  const ShopSection* found = _context->Sections->Find(section);
  if (!found) {
    _awaited = section;
    return;
  }
  ChangeTo(found->Plan().Tab);
  _awaited.reset();
  TView().ScrollToSection(*found, atOnce);
}

void ShopViewController::OnScrollingChanged(bool isScrolling) {
  if (isScrolling) _awaited.reset();
  analytics::RudaraAnalytics& analytics = *_hub->Services->Analytics;
  isScrolling ? analytics.StartMarker("Diag-ShopScroll") : analytics.StopMarker("Diag-ShopScroll");
}

void ShopViewController::UpdateTabItemView() {
  MainHubTabBarItemView* const button = FindTabItem(_hub, MainHubTab::Shop);
  if (!button) return;
  const metagame::MetagamePlayerShopCache& shop = *_hub->Services->Caches->PlayerShopCache;
  TView().ShowSeasonalBadge(!shop.HasSeenAllShopOffers(Tab::Seasonal));
  if (!shop.HasSeenAllShopOffers(Tab::Default))
    button->ActivateMessage(Localizer::Localize("tab_bar_special_offer_available"));
  else if (shop.FreeGift().IsAvailable())
    button->ActivateMessage(Localizer::Localize("new_gift_label"));
  else
    button->DeactivateMessage();
}

void ShowShop(MainHubViewController& hub, ShopViewController::Section section) {
  const bool isShown = hub.IsShown(MainHubTab::Shop);
  hub.Show(MainHubTab::Shop, [hub = core::Ref<MainHubViewController>(&hub), section, isShown] {
    if (!hub) return;
    if (const auto shop = hub->GetViewControllerByType<ShopViewController>())
      shop->ScrollTo(section, !isShown);
  });
}

}  // namespace ui
