#pragma once

#include "configuration/shop_settings.h"
#include "ui/kit/tab_bar.h"
#include "ui/screens/shop/shop_context.h"
#include "ui/screens/shop/shop_view.h"

namespace ui {

class MainHubViewController;

// The hub's tab in which everything is sold. Its sections follow the caches while the tab is visible.
class ShopViewController : public TabBarItemViewController<ShopView> {
 public:
  using Section = configuration::SectionScrollReversePriority;
  using Tab = metagame::ShopTabType;

  explicit ShopViewController(const HubRef& hub);
  ~ShopViewController() override;

  ShopRef Context() const;
  Tab ShownTab() const { return _tab; }
  void ChangeTo(Tab tab);
  // If the section is still loading, scrolls once it is there, unless the player scrolls first.
  void ScrollTo(Section section, bool atOnce);
  void RefreshSoon() { _isStale = true; }
  using ViewController::AdoptChild;  // for the screens of sections

  void PresentImplementation() override;
  void TransitionExit(std::function<void()> onCompleteCallback) override;

 protected:
  void Present() override;
  void Dismiss() override;

 private:
  void Update();
  void Refresh();
  void UpdateTabItemView();
  void OnScrollingChanged(bool isScrolling);
  bool HasSeasonalOffers() const;
  void UpdateTabsBar();
  void ShowTab(Tab tab);

  const std::shared_ptr<ShopContext> _context;
  const HubRef _hub;
  Tab _tab = Tab::Default;
  std::optional<Section> _awaited;  // the section to scroll to, which may still be loading
  bool _isStale = false, _hasOpenedBefore = false, _isOpening = false, _isPresented = false,
       _hasTabsBar = true;
  std::vector<core::Connection> _observing;  // while the tab is visible
  core::Connection _shopChanged;
};

// Opens the tab at a section.
void ShowShop(MainHubViewController& hub, ShopViewController::Section section);

}  // namespace ui
