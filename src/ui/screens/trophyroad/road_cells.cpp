#include "ui/screens/trophyroad/road_cells.h"

#include "ui/kit/list_area.h"

namespace ui {

TrophyRoadCells::Taken TrophyRoadCells::Take(RecyclingList& list, int row) {
  _originals.resize(std::max(_originals.size(), size_t(row) + 1));
  core::Ref<ListCell>& original = _originals[size_t(row)];
  const bool isNew = !original;
  if (isNew) original = &CreateListCell(list, "Row" + std::to_string(row));
  return {list.Take(*original), isNew};
}

}  // namespace ui
