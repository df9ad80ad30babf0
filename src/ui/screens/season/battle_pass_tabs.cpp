/*
 * Builds the row of tabs above the page and reports clicks by index. AddTab numbers a tab by its
 * place in _tabsList; TabClicked sends that number and TabAt takes it. Customize colours the tabs
 * that exist by then, so it has to come after AddTab. Each cell remembers its count, selection and
 * lock, so that a change to one can be redrawn with the others.
 */
#include "ui/screens/season/battle_pass_tabs.h"

#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "ui/kit/localization/localized_string_extensions.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using core::Color;
using theme::Rgb;

constexpr float kLower = 16;  // how much lower unselected tabs are

BattlePassTabCellView& BattlePassTabCellView::Create(theme::Parent parent, const LocalizedString& name) {
  // The clear outer panel takes the touches at full height, so the area to press stays the same
  // when the visible panel is lowered.
  Image& touched = theme::CreatePanel(parent, {540, Height}, Surface());
  touched.color = Color::Clear;
  auto& tab = touched.GetObject().Add<BattlePassTabCellView>();
  tab.ScaleFactor = 1;  // doesn't shrink when pressed, as it is joined to the page
  Image& panel = theme::CreatePanel(touched, {}, Surface({}, 34).Round(34, 0));
  panel.takesTouches = false;
  tab._panel = &panel;
  tab._text = &theme::CreateText(panel, "", theme::Caption(theme::Tone::Violet, 46));
  tab._text->GetRect().Fill(30, 0, 30, 0);
  Localizer::ApplyLocalization(tab._text.Get(), ToUpper(name));
  tab._lock = &theme::Pin(theme::CreateIcon(panel, "lock"), {0, 0.5f}, {70, 0}, {56, 56});
  tab._badge = &theme::Pin(theme::CreateBadge(panel, ""), {1, 1}, {-66, -14}, {68, 68});
  tab._badge->GetObject().name = "Badge";
  tab.SetSelected(false);
  return tab;
}

void BattlePassTabCellView::SetupNotification(int32_t count) {
  _notifications = count;
  // The count is kept while the tab is locked: with 3 rewards no badge shows until
  // SetLocked(false) calls this again.
  _badge->GetObject().SetActive(count > 0 && !_locked);
  theme::CaptionOf(*_badge).SetText(core::FormatNumber(count, "N0"));
}

void BattlePassTabCellView::SetupVisual(const core::Gradient& inactive, const core::Gradient& active,
                                        Color line) {
  _text->look.outlineColor = _text->look.shadowColor = line;
  _inactive = Fill::Of(inactive);
  _active = Fill::Of(active);
  // Paints the new fills at once, without changing the selection.
  SetSelected(_selected);
}

void BattlePassTabCellView::Round(size_t squareCorner) { _panel->surface.radii[squareCorner] = 0; }

void BattlePassTabCellView::SetSelected(bool selected) {
  _selected = selected;
  // Only the upper edge moves, from a height of 108 to 92, so the tab stays joined to the page.
  _panel->GetRect().Fill(0, 0, 0, selected ? 0 : kLower);
  _panel->surface.fill = selected ? _active : _inactive;
  _text->look.fill = selected ? Color::White : Color::White.WithAlpha(0.72f);
}

void BattlePassTabCellView::SetLocked(bool locked) {
  _locked = locked;
  _lock->GetObject().SetActive(locked);
  SetupNotification(_notifications);
}

BattlePassTabView& BattlePassTabView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("BattlePassTabView", &parent.transform);
  rect.Fill();
  rect.GetObject().Add<Row>(StackStyle{.spacing = 24, .stretch = true});
  return rect.GetObject().Add<BattlePassTabView>();
}

BattlePassTabCellView& BattlePassTabView::AddTab(const LocalizedString& name) {
  const auto index = int32_t(_tabsList.size());
  BattlePassTabCellView& tab = BattlePassTabCellView::Create(*this, name);
  tab.GetObject().name = "Tab" + std::to_string(index);
  theme::RectOf(tab).SetHints({.flexible = {1, -1}});
  tab.SetLocked(false);
  Own(tab.Clicked.Add([this, index] { TabClicked(index); }));
  _tabsList.emplace_back(&tab);
  return tab;
}

void BattlePassTabView::Customize(const SeasonAssets& look) {
  const core::Gradient& active = look.MainCustomization.TabActiveGradient;
  // A selected tab gets the gradient from 0 to kTabShare. The strip below continues from there to
  // 1, so the colours run on without a break.
  const core::Gradient upperPart =
      core::Gradient::EvenlySpaced(std::array{active.Evaluate(0), active.Evaluate(SeasonAssets::kTabShare)});
  for (const auto& tab : _tabsList)
    tab->SetupVisual(look.MainCustomization.TabInactiveGradient, upperPart, look.Line());
  // Needs at least one tab, as front and back of an empty vector are undefined. A single tab gets
  // both corners square.
  _tabsList.front()->SetMostLeftTab();
  _tabsList.back()->SetMostRightTab();
}

}  // namespace ui
