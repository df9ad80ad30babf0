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

// A ranking: the best players, those around the player, and his own row always in sight. Above it, the champions with
// whom the trophies were won.
class RankingView : public RegularView, public ListDelegate {
 public:
  static RankingView& Create();

  core::Event<const metagame::RankingEntry&, const core::Transform&> CellClicked;  // and where he is
  core::Event<RankingScope> ScopeClicked;

  void SetDatabase(const Services& services, RankingRows rows);
  void JumpToPlayer();
  void ShowLoading();
  void ShowError();
  // What the player can do about somebody, beside his row.
  void Offer(const core::Transform& row, const std::string& about,
             std::span<const TooltipView::Choice> choices) {
    _tooltip.Offer(*this, row, about, choices);
  }
  void SetupGrandTour();  // its trophies are others, and rows only show who stands there

  // Without these three it counts all trophies, and offers nothing else.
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
  core::Ref<RankingViewCell> _cell;  // to copy, like the next
  core::Ref<ListCell> _skipCell;
  core::Ref<LoadingNotice> _notice;
  core::Ref<RectTransform> _scopeTabBar, _noEntry;
  std::array<core::Ref<TabBarItemView>, 2> _scopeTabs;
  core::Ref<CharacterRankingSelectorView> _characterSelector;
};

}  // namespace ui
