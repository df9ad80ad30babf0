/*
 * Shows the shop's sections in one scrolling list, with a bar of two tabs that can be hidden.
 * SetSections stores the sections and their scaled heights, and the list then reads both back by
 * index through the delegate methods, so the two vectors must keep the same length and order. A
 * click on a tab only raises an event; the selection changes when ShowTab is called. A section
 * opened at once is remembered in _opensAt and jumped to again after each reload, until scrolling
 * starts or the list goes back to its beginning.
 */
#include "ui/screens/shop/shop_view.h"

#include "configuration/shop_settings.h"
#include "engine/ui/layout.h"
#include "ui/kit/list_area.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tab_bar.h"
#include "ui/screens/mainhub/hub_stage.h"
#include "ui/screens/shop/shop_section.h"

namespace ui {

constexpr float kWallet = 176, kHubTabs = 196, kSpacing = 80, kTabsBar = 128;

ShopView& ShopView::Create(std::string_view seasonalNameKey) {
  RectTransform& whole = RectTransform::Create("ShopView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<ShopView>();
  RectTransform& room = CreateStageRoom(whole, kHubTabs, kWallet);
  Image& top = theme::CreatePanel(room, {}, Surface(theme::Night.WithAlpha(0.55f)));  // behind the wallet
  top.takesTouches = false;
  top.GetRect().SetAnchors({0, 1}, {1, 1});
  // Up to the screen's edge, beyond the safe area.
  top.GetRect().SetOffsets({-theme::BeyondWindow, 0}, {theme::BeyondWindow, 600});
  view._list = &CreateList(room, kSpacing);
  view._list->SetDelegate(&view);
  // Once the player scrolls, the remembered section is dropped, or the next SetSections would pull
  // the list back to it.
  view._list->Own(view._list->ScrollStarted.Add([&view] {
    view._opensAt = {};
    view.ScrollingChanged(true);
  }));
  view._list->Own(view._list->ScrollStopped.Add([&view] { view.ScrollingChanged(false); }));
  view._list->GetRect().Resized.Add<&ShopView::Resize>(&view);

  RectTransform& bar = RectTransform::Create("TabsBar", &room);
  view._tabsBar = &bar.GetObject();
  theme::Pin(bar.GetObject().Add<Row>(StackStyle{.spacing = 24}), {0.5f, 1}, {0, -64}, {1013, 96});
  // The tab's value is the index into _tabs, which has two places, so the values must stay 0 and
  // 1.
  for (const Tab tab : {Tab::Default, Tab::Seasonal}) {
    const bool isSeasonal = tab == Tab::Seasonal;
    auto& item =
        TabBarItemView::Create(bar, Localizer::Localize(isSeasonal ? seasonalNameKey : "tab_shop_label"));
    item.GetObject().name = core::Name(tab);
    item.Own(item.Clicked.Add([&view, tab] { view.TabClicked(tab); }));
    theme::RectOf(item).SetHints({.flexible = {1, -1}});
    view._tabs[size_t(tab)] = &item;
    if (isSeasonal) view._seasonalBadge = &theme::CreateBadge(item, "!").GetObject();
  }
  view.ShowTab(Tab::Default);
  view.ShowTabsBar(false);
  return view;
}

// Wide screens enlarge everything, up to a limit.
float ShopView::ScaleFactor() const {
  // A list 1200 wide gives 1088 / Width; from 1370 on the result stays at 1258 / Width.
  constexpr float most = 1370, margin = 112;
  return (std::min(_list->GetRect().Size().x, most) - margin) / ShopSection::Width;
}

float ShopView::GetCellViewSize(RecyclingList&, int index) { return _heights[size_t(index)]; }

ListCell* ShopView::GetCellView(RecyclingList& list, int index, int) {
  return &_sections[size_t(index)]->ShowIn(list, ScaleFactor());
}

void ShopView::SetSections(std::vector<core::Ref<ShopSection>> sections) {
  std::vector<float> heights;
  for (const core::Ref<ShopSection>& section : sections) heights.push_back(section->Height() * ScaleFactor());
  // The heights are compared too, because they can change while the sections stay the same, for
  // example after a resize changes the scale.
  const bool isSame = sections == _sections;
  if (isSame && heights == _heights) return;
  _sections = std::move(sections);
  _heights = std::move(heights);
  _list->ReloadInPlace();
  // The reload may have moved the section, as those above it can grow or appear, so its place is
  // looked up again.
  if (_opensAt) ScrollToSection(*_opensAt, true);
}

void ShopView::Resize() {
  // The parameter is taken by value, so the member is copied here before SetSections moves the
  // copy back into it.
  if (GetObject().IsActive()) SetSections(_sections);
}

void ShopView::ScrollToBeginning() {
  _opensAt = {};
  _list->Reload();
}

bool ShopView::ScrollToSection(const ShopSection& section, bool atOnce) {
  const auto found = std::ranges::find(_sections, &section, &core::Ref<ShopSection>::Get);
  if (found == _sections.end()) return false;
  // Only a jump at once is remembered. If the section isn't in the list, an earlier target is
  // kept.
  if (atOnce) _opensAt = *found;
  _list->Jump(int(found - _sections.begin()), {.seconds = atOnce ? 0 : 0.5f});
  return true;
}

void ShopView::ShowTab(Tab shown) {
  for (const Tab tab : {Tab::Default, Tab::Seasonal}) _tabs[size_t(tab)]->SetSelected(tab == shown);
}

void ShopView::ShowTabsBar(bool isShown) {
  _tabsBar->SetActive(isShown);
  _list->GetRect().Fill(0, 0, 0, isShown ? kTabsBar : 0);  // the list must not scroll behind the bar
  _list->insetStart = isShown ? 24 : kSpacing;
}

void ShopView::ShowSeasonalBadge(bool isShown) { _seasonalBadge->SetActive(isShown); }

void ShopView::UpdateStoreScrollsConfigs(const configuration::StoreScrollingConfiguration& scrolling) {
  _list->springBackSeconds = scrolling.Elasticity;
  _list->slowing = scrolling.DecelerationRate;
  _list->wheelSensitivity = scrolling.ScrollSensitivity;
}

}  // namespace ui
