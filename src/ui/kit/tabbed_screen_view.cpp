/*
 * Builds a strip of tab buttons above a page area and keeps the two in step. Create runs BuildTabs
 * before it returns the view, since the other methods use the bar and the page made there. Tabs
 * are numbered from 0 in the order they are added, and that number selects a tab or its badge.
 */
#include "ui/kit/tabbed_screen_view.h"

#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

void TabbedScreenView::BuildTabs() {
  _tabBar = &RectTransform::Create("Tabs", &Content());
  _tabBar->SetAnchors({0, 1}, {1, 1});
  _tabBar->SetOffsets({theme::Margin, -theme::LeastTouch}, {-theme::Margin, 0});
  _tabBar->GetObject().Add<Row>(StackStyle{.spacing = 16});
  _tabBar->GetObject().Add<Group>();
  _page = &RectTransform::Create("Page", &Content());
  SetTabBarActive(true);
}

void TabbedScreenView::SetTabBarActive(bool active) {
  _tabBar->GetObject().SetActive(active);
  _page->Fill(0, 0, 0, active ? theme::LeastTouch + theme::Gap : 0);
}

void TabbedScreenView::CoverTabs(bool covered) {
  auto& tabs = *_tabBar->GetObject().Get<Group>();
  tabs.interactable = !covered;
  tabs.alpha = covered ? 0.5f : 1;
}

TabBarItemView& TabbedScreenView::AddTab(const LocalizedString& name) {
  // The index is the number of tabs before this one, so the first gets 0.
  return *_tabs.emplace_back(&TabBarItemView::Create(*_tabBar, name, int32_t(_tabs.size()), TabClicked));
}

void TabbedScreenView::SetBadge(int32_t tab, int32_t count) {
  core::Ref<Image>& badge = _badges[tab];
  // A badge is made at the first positive count, and later only hidden and shown. `at` throws for
  // a tab that was not added.
  if (!badge && count > 0) badge = &theme::CreateBadge(*_tabs.at(size_t(tab)), "");
  if (!badge) return;
  badge->GetObject().SetActive(count > 0);
  theme::CaptionOf(*badge).SetText(std::to_string(count));
}

}  // namespace ui
