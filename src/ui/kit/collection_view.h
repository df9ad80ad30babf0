#pragma once

#include "engine/ui/recycling_list.h"

namespace ui {

class CollectionView;

class ICollectionViewDelegate {
 public:
  virtual int GetNumberOfItems(CollectionView& view) = 0;
  // Fills a cell in. It may have shown another item before.
  virtual void SetupCell(CollectionView& view, core::SceneObject& cell, int index) = 0;

 protected:
  ~ICollectionViewDelegate() = default;
};

// Equal cells in rows, as many side by side as find room. Only those that can be seen exist.
class CollectionView : public core::Behaviour, public ListDelegate {
 public:
  static CollectionView& Create(core::Transform& parent);

  core::Ref<ICollectionViewDelegate> Delegate;
  core::Vector2 CellSize{0, 148};  // 0 wide: as wide as the view
  // A cell to copy, which isn't shown itself.
  void SetTemplate(core::SceneObject& cell);

  void ReloadData();  // what shows stays where it is, as far as there are still items
  RecyclingList& GetScroll() const { return *GetObject().Get<RecyclingList>(); }
  float HeightOfAll() const;  // when there is room for all of it

  int GetNumberOfCells(RecyclingList&) override { return Rows(); }
  float GetCellViewSize(RecyclingList&, int) override { return CellSize.y; }
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 private:
  int Count() const;
  int Rows() const { return (Count() + _itemsPerRow - 1) / _itemsPerRow; }
  void MakeRow();

  core::Ref<core::SceneObject> _template;
  core::Ref<ListCell> _row;  // to copy, with all its cells
  int _itemsPerRow = 1;
  float _width = 0;  // that the row was made for
};

}  // namespace ui
