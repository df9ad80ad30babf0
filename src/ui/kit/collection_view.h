#pragma once

#include "engine/ui/recycling_list.h"

namespace ui {

class CollectionView;

class ICollectionViewDelegate {
 public:
  virtual int GetNumberOfItems(CollectionView& view) = 0;
  // Fills `cell` with the item at `index`. The cell may have shown another item before.
  virtual void SetupCell(CollectionView& view, core::SceneObject& cell, int index) = 0;

 protected:
  ~ICollectionViewDelegate() = default;
};

// A scrolling grid of equal cells, with as many to a row as fit. Cells exist only for the visible rows.
class CollectionView : public core::Behaviour, public ListDelegate {
 public:
  static CollectionView& Create(core::Transform& parent);

  core::Ref<ICollectionViewDelegate> Delegate;
  core::Vector2 CellSize{0, 148};  // 0 wide: as wide as the view
  // Sets the cell to copy. The template itself is never shown.
  void SetTemplate(core::SceneObject& cell);

  void ReloadData();  // keeps the scroll position, as far as there are still items
  RecyclingList& GetScroll() const { return *GetObject().Get<RecyclingList>(); }
  float HeightOfAll() const;  // including the rows out of sight

  int GetNumberOfCells(RecyclingList&) override { return Rows(); }
  float GetCellViewSize(RecyclingList&, int) override { return CellSize.y; }
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 private:
  int Count() const;
  int Rows() const { return (Count() + _itemsPerRow - 1) / _itemsPerRow; }
  void MakeRow();

  core::Ref<core::SceneObject> _template;
  core::Ref<ListCell> _row;  // the template for all rows, with its cells
  int _itemsPerRow = 1;
  float _width = 0;  // the view's width when `_row` was made
};

}  // namespace ui
