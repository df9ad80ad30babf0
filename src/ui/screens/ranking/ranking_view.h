#pragma once

#include "engine/ui/recycling_list.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view.h"
#include "ui/kit/row_tooltip.h"
#include "ui/screens/ranking/character_ranking.h"
#include "ui/screens/ranking/ranking_order.h"

namespace ui {

class LoadingNotice;
class PinnedList;
class PlayerRowView;
class RankingViewCell;
class TabBarItemView;

// A ranking: the best players, those around the player, and the player's own row, which is always in sight.
// Above it, players can choose a champion, to count only the trophies won with that champion.
class RankingView : public RegularView, public ListDelegate {
 public:
  static RankingView& Create();

  core::Event<const metagame::RankingEntry&, const core::Transform&> CellClicked;  // with the row
  core::Event<RankingScope> ScopeClicked;

  void SetDatabase(const Services& services, RankingRows rows);
  void JumpToPlayer();
  void ShowLoading();
  void ShowError();
  // Opens a tooltip beside `row`, with a button for each of `choices`. A second call with the same `about`
  // closes it.
  void Offer(const core::Transform& row, const std::string& about,
             std::span<const TooltipView::Choice> choices) {
    _tooltip.Offer(*this, row, about, choices);
  }
  void SetupGrandTour();  // with trophies of its own, and rows that can't be touched
  void SwitchRowsOff();   // they open nothing; the list still scrolls

  // For rankings that can be limited to one champion. Otherwise all trophies count.
  CharacterRankingSelectorView& CharacterSelector() const { return *_characterSelector; }
  void SetupScopeTabs();
  void SetScope(RankingScope scope, bool animate);
  void SetNoEntryExpanded(bool expanded, bool animate);

  int GetNumberOfCells(RecyclingList&) override { return _rows.Count(); }
  float GetCellViewSize(RecyclingList&, int) override;
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 private:
  friend class RankingViewCell;
  void OnCell(const ListCell& cell) { CellClicked(*_rows.At(cell.DataIndex()), cell.GetTransform()); }

  Services _services;
  bool _isGrandTour = false;
  RankingRows _rows;
  RowTooltip _tooltip;
  core::Ref<PinnedList> _list;
  core::Ref<PlayerRowView> _staticCell;
  core::Ref<RankingViewCell> _cell;  // copied for each row, like _skipCell
  core::Ref<ListCell> _skipCell;
  core::Ref<LoadingNotice> _notice;
  core::Ref<RectTransform> _scopeTabBar, _noEntry;
  std::array<core::Ref<TabBarItemView>, 2> _scopeTabs;
  core::Ref<CharacterRankingSelectorView> _characterSelector;
};

}  // namespace ui
