/*
 * Stands in for the shop tab while the shop is locked, and chooses which of the two tabs the hub
 * gets. Presenting turns the hub's camera off and starts the FPS monitor; dismissing turns the
 * camera back on and completes the monitor, so the two calls must stay paired.
 */
#include "ui/screens/shop/locked_shop.h"

#include "foundation/client/game_monitor.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/localized_widgets.h"
#include "ui/screens/mainhub/scene/hub_scene.h"
#include "ui/screens/mainhub/scene/main_hub_camera.h"
#include "ui/screens/shop/shop.h"

namespace ui {

LockedShopView& LockedShopView::Create() {
  RectTransform& page = RectTransform::Create("LockedShopView", nullptr);
  page.Fill();
  theme::CreateBackground(page);
  theme::Place(theme::CreateIcon(page, "glow"), {0, 160}, {900, 900});
  theme::Place(theme::CreateIcon(page, "gold_bag"), {0, 170}, {420, 420});
  theme::Place(theme::CreateIcon(page, "gold_lock"), {150, 30}, {200, 200});
  Image& panel = theme::Place(theme::CreatePanel(page, {}, theme::DarkPanel), {0, -270}, {900, 220});
  CreateLocalizedText(panel, "shop_locked_message", theme::Strong(core::Color::White, 56).Wrapped())
      .GetRect()
      .Fill(50, 20, 50, 20);
  return page.GetObject().Add<LockedShopView>();
}

void LockedShopViewController::PresentImplementation() {
  // Started before and completed after the base call, so the measurement covers what that call
  // does to present the page.
  foundation::IGameMonitor& opening = *_hub->Services->OpenViewMonitor;
  opening.Start("ShopLocked");
  TabBarItemViewController::PresentImplementation();
  opening.Complete();
}

void LockedShopViewController::Present() {
  _isPresented = true;
  _hub->Services->FpsMonitor->Start("ShopLocked");
  _hub->Scene->Camera().SetCameraActive(false);
}

void LockedShopViewController::Dismiss() {
  // A second dismissal, or one without a presentation, ends here; otherwise the monitor would be
  // completed without a start.
  if (!std::exchange(_isPresented, false)) return;
  if (_hub->Scene) _hub->Scene->Camera().SetCameraActive(true);
  _hub->Services->FpsMonitor->Complete();
}

ITabBarViewController::Tab CreateShopTab(const HubRef& hub) {
  // Checked once per call, so a shop unlocked later needs a new tab from here.
  if (hub->Services->Caches->PlayerCache->IsShopUnlocked()) return core::Make<ShopViewController>(hub);
  return core::Make<LockedShopViewController>(hub);
}

}  // namespace ui
