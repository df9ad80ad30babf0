#pragma once

#include "ui/kit/tab_bar.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class LockedShopView : public RegularView {
 public:
  static LockedShopView& Create();
};

// Replaces the shop until the player has finished a match. It has no sections: ShowShop only opens the tab.
class LockedShopViewController final : public TabBarItemViewController<LockedShopView> {
 public:
  explicit LockedShopViewController(const HubRef& hub)
      : TabBarItemViewController(LockedShopView::Create()), _hub(hub) {}

  void PresentImplementation() override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  const HubRef _hub;
  bool _isPresented = false;
};

// Creates the hub's tab with the shop or with its locked version.
ITabBarViewController::Tab CreateShopTab(const HubRef& hub);

}  // namespace ui
