/*
 * Computes the height of a shop grid and creates the grid itself, both from the same column count
 * and gap, so that planned and real heights agree.
 */
#include "ui/screens/shop/cards_grid.h"

#include "engine/core/scene_object.h"

namespace ui {

// Rounds up to whole rows, with no gap after the last. Four cells of 448 make (4 + 3 - 1) / 3 = 2
// rows and 2 * 473 - 25 = 921. Without cells the result is 0, not -25.
float ShopCardsGridView::HeightOf(size_t cells, float cellHeight) {
  const size_t rows = (cells + Columns - 1) / Columns;
  return rows == 0 ? 0 : float(rows) * (cellHeight + Gap) - Gap;
}

ShopCardsGridView& ShopCardsGridView::Create(std::string name, float cellHeight) {
  RectTransform& rect = RectTransform::Create(std::move(name), nullptr);
  rect.GetObject().Add<Grid>(
      GridStyle{.columns = Columns, .cell = {CellWidth, cellHeight}, .spacing = {Gap, Gap}});
  return rect.GetObject().Add<ShopCardsGridView>();
}

}  // namespace ui
