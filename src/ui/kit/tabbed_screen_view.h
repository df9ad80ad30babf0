#pragma once

#include "ui/kit/screen_view.h"
#include "ui/kit/tab_bar.h"

namespace ui {

// A full screen with several pages, and a row of buttons for them at the top.
class TabbedScreenView : public ScreenView, public ITabBarSelector {
 public:
  core::Event<int32_t> TabClicked;

  template <std::derived_from<TabbedScreenView> T>
  static T& Create(std::string name) {
    T& view = ScreenView::Create<T>(std::move(name));
    view.BuildTabs();
    return view;
  }

  TabBarItemView& AddTab(const LocalizedString& name);
  void SetBadge(int32_t tab, int32_t count);  // number of new items; 0: no badge
  void SetTabBarActive(bool active);          // false: the page fills the bar's place, too
  void CoverTabs(bool covered);               // true: pale tabs that take no touches
  void SelectTab(int32_t index) override { _tabs.at(size_t(index))->SetSelected(true); }
  void DeselectTab(int32_t index) override { _tabs.at(size_t(index))->SetSelected(false); }
  core::SceneObject& GetTabObject() override { return _page->GetObject(); }

 protected:
  std::vector<core::Ref<TabBarItemView>> _tabs;

 private:
  void BuildTabs();

  core::Ref<RectTransform> _tabBar, _page;
  std::map<int32_t, core::Ref<Image>> _badges;
};

}  // namespace ui
