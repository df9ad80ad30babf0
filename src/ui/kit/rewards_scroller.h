#pragma once

#include "engine/ui/recycling_list.h"

namespace ui {

// Cards side by side, as many as there are. Only the cells that can be seen exist, and a card is made when it
// first comes into sight: from then on it is kept, and lent to whatever cell shows it.
class RewardsScroller : public core::Behaviour, public ListDelegate {
 public:
  // Makes the card of an index, which the scroller stretches over its cell.
  using GetRewardScrollerCell = std::function<core::Behaviour&(core::Transform& holder, int index)>;

  static RewardsScroller& Create(core::Transform& parent, float cellWidth);  // all over its parent

  void Setup(int numberOfCells, GetRewardScrollerCell getRewardScrollerCell);
  void SetCellSizeGetter(std::function<float(int index)> getCellSize) {
    _getCellSize = std::move(getCellSize);
  }
  void RefreshData() { GetScroll().ReloadInPlace(); }
  void JumpToDataIndex(int index) { GetScroll().Jump(index, {}); }  // to the left edge, or as far as it goes
  RecyclingList& GetScroll() const { return *GetObject().Get<RecyclingList>(); }

  int GetNumberOfCells(RecyclingList&) override { return static_cast<int>(_cards.size()); }
  float GetCellViewSize(RecyclingList&, int index) override {
    return _getCellSize ? _getCellSize(index) : _cellWidth;
  }
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

 private:
  void TakeBack(ListCell& cell);

  float _cellWidth = 0;
  std::function<float(int)> _getCellSize;
  GetRewardScrollerCell _getRewardScrollerCell;
  core::Ref<ListCell> _cell;                     // to copy
  core::Ref<core::Transform> _disabledHolder;    // of the cards that aren't seen
  std::vector<core::Ref<RectTransform>> _cards;  // by index; null: not made yet
};

}  // namespace ui
