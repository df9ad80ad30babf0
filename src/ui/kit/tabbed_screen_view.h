#pragma once

#include "ui/kit/screen_view.h"
#include "ui/kit/tab_bar.h"

namespace ui {

// A whole screen of pages, with a button for each above them.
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
  void SetBadge(int32_t tab, int32_t count);  // how much is new there; 0: no badge
  void SetTabBarActive(bool active);          // without it the page takes its place
  void CoverTabs(bool covered);               // all are pale then, and take no touches
  void SelectTab(int32_t index) override { _tabs.at(size_t(index))->SetSelected(true); }
  void DeselectTab(int32_t index) override { _tabs.at(size_t(index))->SetSelected(false); }
  core::SceneObject& GetTabObject() override { return _page->GetObject(); }

 private:
  void BuildTabs();

  core::Ref<RectTransform> _tabBar, _page;
  std::vector<core::Ref<TabBarItemView>> _tabs;
  std::map<int32_t, core::Ref<Image>> _badges;
};

}  // namespace ui
