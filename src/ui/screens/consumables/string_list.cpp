/*
 * Shows a scrolling grid of string cards that can be filtered. The view keeps a copy of the full
 * data and the current filters, and a change to either ends in Show, which picks, sorts and draws
 * the matching strings. Cards are created when needed and then reused, hidden while there is
 * nothing for them to show.
 */
#include "ui/screens/consumables/string_list.h"

#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/vertical_scroll_rect_fade.h"

namespace ui {

// Room for three rows of filter buttons: 3 * 96 for the cells and 2 * 16 for the gaps make 320.
static constexpr float kFilterHeight = 320;
static constexpr float kBelow = 56;  // bottom padding, as the list reaches its popup's lower edge

MatchmakingEquipConsumableView& MatchmakingEquipConsumableView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("MatchmakingEquipConsumableView", &parent.transform);
  rect.Fill();
  auto& view = rect.GetObject().Add<MatchmakingEquipConsumableView>();
  view._filterBar = &MatchmakingStringFilterBar::Create(rect);
  view._filterBar->GetObject().Get<Grid>()->SetStyle({.columns = 3, .cell = {0, 96}, .spacing = {16, 16}});
  theme::RectOf(*view._filterBar).SetAnchors({0, 1}, {1, 1});
  theme::RectOf(*view._filterBar).SetOffsets({0, -kFilterHeight}, {});
  view._filterBar->FilterChanged.Add<&MatchmakingEquipConsumableView::OnFilterChanged>(&view);
  view._scroll = &RectTransform::Create("Strings", &rect);
  const theme::ScrollColumn scroll = theme::CreateScrollColumn(*view._scroll);
  scroll.content.GetObject().Get<Column>()->SetStyle(
      {.padding = {.bottom = kBelow, .top = 24}, .stretch = true});  // top: room for the cards' tags
  view._scrollView = &scroll.view;
  VerticalScrollRectFade::Create(scroll.view, theme::Rgb(0xCFDFF8), 90);
  view._cards = &RectTransform::Create("Cards", &scroll.content);
  view._cards->GetObject().Add<Grid>(GridStyle{.columns = 3, .cell = Card::Size, .spacing = {30, 36}});
  view._emptyFilterResult = &CreateLocalizedText(*view._scroll, "string_filter_empty", theme::PopupText());
  view._emptyFilterResult->GetObject().SetActive(false);
  // Comes last, as it needs both the bar and the scroll area, and it gives that area its first
  // size.
  view.SetFilterEnabled(false);
  return view;
}

void MatchmakingEquipConsumableView::SetFilterEnabled(bool enable) {
  _filterBar->GetObject().SetActive(enable);
  // With the bar on, the top inset is 326: the bar's 320 and a gap of 6. At the bottom the area
  // reaches 56 past the parent, which the content's padding of the same size makes up for, so the
  // last row can still be scrolled clear.
  _scroll->Fill(0, -kBelow, 0, enable ? kFilterHeight + 6 : 0);
}

// Copies the data, because a later change of filter draws from it when the caller's span may be
// gone.
void MatchmakingEquipConsumableView::SetupScrollerData(std::span<const Card::ViewData> strings) {
  _allData.assign(strings.begin(), strings.end());
  Show();
}

// Goes through the hidden cards too, not just those on show.
void MatchmakingEquipConsumableView::SetLoadingModal(bool isActive) {
  for (const core::Ref<Card>& card : _list) card->SetLoadingModal(isActive);
}

void MatchmakingEquipConsumableView::OnFilterChanged(const Filters& filters) {
  _filters = filters;
  Show();
  // Stopped first, so that leftover motion doesn't carry the new result away from its start.
  _scrollView->Stop();
  _scrollView->SetPosition({});
}

// If a filter is set, the best strings come first.
void MatchmakingEquipConsumableView::Show() {
  using Filter = MatchmakingStringFilter;
  // Points into _allData to sort without copying, so _allData must not change until the cards are
  // set up.
  std::vector<const Card::ViewData*> shown;
  for (const Card::ViewData& data : _allData)
    if (Filter::Matches(Filter::BuildBuffTypeSet(data.Card.Attributes), _filters)) shown.push_back(&data);
  // The sort is stable: strings with the same score stay in the order in which they were given.
  // Without a filter that order is kept for the whole list.
  if (!_filters.empty())
    std::ranges::stable_sort(shown, std::ranges::greater(), [](const Card::ViewData* data) {
      return Filter::ComputeTierScore(data->Card.Attributes);
    });
  // Clicks are connected once, when a card is made. If 12 strings are shown and then 5, the cards
  // at index 5 to 11 are only hidden, ready for the next call.
  while (_list.size() < shown.size()) {
    Card& card = Card::Create(*_cards);
    card.Clicked.Add<&MatchmakingEquipConsumableView::CardClicked>(this);
    _list.emplace_back(&card);
  }
  for (size_t i = 0; i < _list.size(); ++i) {
    _list[i]->GetObject().SetActive(i < shown.size());
    if (i < shown.size()) _list[i]->Setup(*shown[i]);
  }
  // The text speaks of the filter, so a list that is empty without one shows no text.
  _emptyFilterResult->GetObject().SetActive(shown.empty() && !_filters.empty());
}

}  // namespace ui
