#include "ui/screens/ranking/ranking_view.h"

#include "engine/core/format.h"
#include "engine/ui/enclosures.h"
#include "engine/ui/layout.h"
#include "ui/kit/loading_notice.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/pinned_list.h"
#include "ui/kit/tab_bar.h"
#include "ui/screens/common/player_row.h"

namespace ui {

namespace {

PlayerRowInfo InfoOf(const metagame::RankingEntry& entry, bool isGrandTour) {
  return {.Place = entry.Rank,
          .Name = entry.Name,
          .PictureUrl = entry.ProviderUserPicURL,
          .Score = (isGrandTour ? "<sprite name=\"crown\"> " : "<sprite name=\"trophy\"> ") +
                   core::FormatNumber(entry.Trophies, "N0"),
          .IsPlayer = entry.IsPlayer};
}

}  // namespace

// A player's row in the list.
class RankingViewCell : public ListCell {
 public:
  CLONEABLE(RankingViewCell)

  core::Ref<RankingView> View;

  PlayerRowView& Row() const { return *GetTransform().Children()[0].GetObject().Get<PlayerRowView>(); }

 protected:
  void Awake() override { Row().Clicked.Add<&RankingViewCell::OnClick>(this); }

 private:
  void OnClick() { View->OnCell(*this); }
};

RankingView& RankingView::Create() {
  RectTransform& whole = RectTransform::Create("RankingView", nullptr);
  whole.Fill();
  auto& view = whole.GetObject().Add<RankingView>();
  RectTransform& column = RectTransform::Create("Column", &whole);
  column.Fill(theme::Margin, 0, theme::Margin, 0);
  column.GetObject().Add<Column>(StackStyle{.spacing = 16, .align = 0, .stretch = true});

  view._scopeTabBar = &RectTransform::Create("ScopeTabs", &column);
  view._scopeTabBar->GetObject().Add<Row>(StackStyle{.spacing = 16});
  view._scopeTabBar->SetHints({.preferred = {-1, theme::LeastTouch}});
  view._scopeTabBar->GetObject().SetActive(false);
  view._characterSelector = &CharacterRankingSelectorView::Create(column);
  Image& noEntry = theme::CreatePanel(column, {}, theme::Chip);
  noEntry.GetObject().name = "NoEntry";
  CreateLocalizedText(noEntry, "leaderboard_no_entry", theme::Strong(core::Color::White, 34))
      .GetRect()
      .Fill(20, 0, 20, 0);
  view._noEntry = &noEntry.GetRect();
  FoldTo(*view._noEntry, 0, false);

  RectTransform& room = RectTransform::Create("Room", &column);
  room.SetHints({.flexible = {-1, 1}});
  view._list = &PinnedList::Create(room, PlayerRowView::Height);
  view._staticCell = &PlayerRowView::Create(view._list->Pinned());
  view._staticCell->GetObject().name = "OwnRow";
  theme::RectOf(*view._staticCell).Fill();
  view._staticCell->Clicked.Add<&RankingView::JumpToPlayer>(&view);
  view._notice = &LoadingNotice::Create(room);

  const auto hidden = [&](const char* name) -> RectTransform& {
    RectTransform& cell = RectTransform::Create(name, &whole);
    cell.GetObject().SetActive(false);
    return cell;
  };
  RectTransform& cell = hidden("RankingViewCell");
  theme::RectOf(PlayerRowView::Create(cell)).Fill();
  view._cell = &cell.GetObject().Add<RankingViewCell>();
  view._cell->View = &view;
  RectTransform& skip = hidden("RankingSkipViewCell");
  theme::CreateText(skip, "", theme::Strong(theme::Pale, 40));
  view._skipCell = &skip.GetObject().Add<ListCell>();
  view._list->GetScroll().SetDelegate(&view);
  return view;
}

void RankingView::SetDatabase(const Services& services, RankingRows rows) {
  _services = services;
  _rows = std::move(rows);
  _notice->Hide();
  _list->GetObject().SetActive(true);
  _list->GetScroll().Reload();
  const std::optional<int> player = _rows.PlayerRow();
  if (player) _staticCell->Setup(services, InfoOf(*_rows.At(*player), _isGrandTour));
  _list->SetOwnRow(player);
  _list->JumpToOwnRow(false);
}

void RankingView::SetupGrandTour() {
  _isGrandTour = true;
  SwitchRowsOff();
}

void RankingView::SwitchRowsOff() { _list->GetScroll().GetObject().Add<Group>().interactable = false; }

void RankingView::JumpToPlayer() { _list->JumpToOwnRow(); }

void RankingView::ShowLoading() {
  _list->GetObject().SetActive(false);
  _notice->ShowLoading();
}

void RankingView::ShowError() {
  _notice->ShowMessage(Localizer::Localize("popup_ranking_error_description"));
}

float RankingView::GetCellViewSize(RecyclingList&, int) { return PlayerRowView::Height; }

ListCell* RankingView::GetCellView(RecyclingList& list, int row, int) {
  if (const metagame::RankingEntry* entry = _rows.At(row)) {
    RankingViewCell& cell = list.Take(*_cell);
    cell.Row().Setup(_services, InfoOf(*entry, _isGrandTour));
    return &cell;
  }
  ListCell& cell = list.Take(*_skipCell);
  Localizer::ApplyLocalization(cell.GetTransform().Children()[0].GetObject().Get<Text>(),
                               "ranking_positions_count", {core::FormatNumber(_rows.Gap, "N0")});
  return &cell;
}

void RankingView::SetupScopeTabs() {
  if (_scopeTabs[0]) return;
  _scopeTabBar->GetObject().SetActive(true);
  for (const auto& [scope, key] : {std::pair(RankingScope::TotalTrophies, "trophies_label"),
                                   std::pair(RankingScope::Champions, "champions_tab_title")}) {
    TabBarItemView& tab = TabBarItemView::Create(*_scopeTabBar, Localizer::Localize(key));
    tab.GetObject().name = core::Name(scope);
    tab.Own(tab.Clicked.Add([this, scope] { ScopeClicked(scope); }));
    _scopeTabs[size_t(scope)] = &tab;
  }
}

void RankingView::SetScope(RankingScope scope, bool animate) {
  for (size_t i = 0; i < _scopeTabs.size(); ++i) _scopeTabs[i]->SetSelected(i == size_t(scope));
  _characterSelector->SetExpanded(scope == RankingScope::Champions, animate);
}

void RankingView::SetNoEntryExpanded(bool expanded, bool animate) {
  FoldTo(*_noEntry, expanded ? 64 : 0, animate);
}

}  // namespace ui
