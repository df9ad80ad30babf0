#pragma once

#include "ui/kit/tab_bar.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class LockedShopView : public RegularView {
 public:
  static LockedShopView& Create();
};

// In the shop's place until the player has finished a match. Whoever leads players to a section finds none here.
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

// The hub's tab: the shop, or this one.
ITabBarViewController::Tab CreateShopTab(const HubRef& hub);

}  // namespace ui
