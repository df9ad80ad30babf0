#pragma once

#include "engine/ui/recycling_list.h"

namespace ui {

// A horizontal list of cards. Cells exist only for what can be seen. A card is created when it first comes
// into sight; from then on it is kept, and moved into whichever cell shows it.
class RewardsScroller : public core::Behaviour, public ListDelegate {
 public:
  // Creates the card for `index`. The scroller stretches it over its cell.
  using GetRewardScrollerCell = std::function<core::Behaviour&(core::Transform& holder, int index)>;

  static RewardsScroller& Create(core::Transform& parent, float cellWidth);  // fills `parent`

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
  void StoreCards(ListCell& cell);

  float _cellWidth = 0;
  std::function<float(int)> _getCellSize;
  GetRewardScrollerCell _getRewardScrollerCell;
  core::Ref<ListCell> _cell;                     // the list copies it for each card in sight
  core::Ref<core::Transform> _disabledHolder;    // the parent of cards that are out of sight
  std::vector<core::Ref<RectTransform>> _cards;  // by index; null: not made yet
};

}  // namespace ui
