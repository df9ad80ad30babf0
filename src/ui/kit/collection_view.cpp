/*
 * Builds a grid out of a one-column recycling list, in which each list cell is a whole row of item
 * cells. MakeRow prepares a hidden row from the template, and GetCellView takes copies of it and
 * has the delegate fill their cells. SetTemplate must come before ReloadData, which needs the
 * template to build the row.
 */
#include "ui/kit/collection_view.h"

#include "ui/kit/list_area.h"

namespace ui {

CollectionView& CollectionView::Create(core::Transform& parent) {
  RecyclingList& scroll = CreateList(parent);
  auto& view = scroll.GetObject().Add<CollectionView>();
  scroll.SetDelegate(&view);
  return view;
}

void CollectionView::SetTemplate(core::SceneObject& cell) {
  cell.GetTransform().SetParent(&GetTransform(), false);
  cell.SetActive(false);
  _template = &cell;
  // Makes the next MakeRow build a row from the new template, even if the width is unchanged.
  _row = nullptr;
}

int CollectionView::Count() const {
  return Delegate ? Delegate->GetNumberOfItems(const_cast<CollectionView&>(*this)) : 0;
}

void CollectionView::MakeRow() {
  const float width = GetScroll().GetRect().Size().x, cellWidth = CellSize.x > 0 ? CellSize.x : width;
  // At least one cell, and no more than there are items, so a few items are spread over the full
  // width. A width of 1000 fits three cells of 300.
  const int fitting = std::clamp(int(width / std::max(cellWidth, 1.f)), 1, std::max(1, Count()));
  if (_row && fitting == _itemsPerRow && width == _width) return;
  _itemsPerRow = fitting;
  _width = width;
  if (_row) _row->GetObject().Destroy();
  RectTransform& row = RectTransform::Create("row", &GetTransform());
  row.GetObject().SetActive(false);
  _row = &row.GetObject().Add<ListCell>();
  // Equal gaps between the cells and at both ends.
  const float gap = (width - cellWidth * float(fitting)) / float(fitting + 1);
  // With three cells of 300 in 1000, the gap is 25 and the centers lie at 175, 500 and 825.
  for (int i = 0; i < fitting; ++i) {
    core::SceneObject& cell = core::Instantiate(*_template, &row);
    auto& place = static_cast<RectTransform&>(cell.GetTransform());
    place.SetAnchors({0, 0.5f}, {0, 0.5f});
    place.SetSize({cellWidth, CellSize.y});
    place.SetOffset({gap * float(i + 1) + cellWidth * (float(i) + 0.5f), 0});
  }
}

void CollectionView::ReloadData() {
  // Comes before Reload, because the number of rows depends on the items per row.
  MakeRow();
  const float position = GetScroll().PositionAlong();
  GetScroll().Reload();
  // The list may have become shorter, so the old position is limited to the new end.
  GetScroll().SetPositionAlong(std::min(position, GetScroll().End().y));
}

// Counts one spacing for each row, the last included.
float CollectionView::HeightOfAll() const { return float(Rows()) * (CellSize.y + GetScroll().spacing); }

ListCell* CollectionView::GetCellView(RecyclingList& list, int row, int) {
  ListCell& cell = list.Take(*_row);
  int index = row * _itemsPerRow;
  const int count = Count();
  for (core::Transform& place : cell.GetTransform().Children()) {
    // Switched both ways, since a recycled row may have been the partly filled last one. With 8
    // items and 3 to a row, row 2 starts at item 6 and hides its third cell.
    place.GetObject().SetActive(index < count);
    if (index < count) Delegate->SetupCell(*this, place.GetObject(), index);
    ++index;
  }
  return &cell;
}

}  // namespace ui
