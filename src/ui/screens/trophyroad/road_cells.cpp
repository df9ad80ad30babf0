#include "ui/screens/trophyroad/road_cells.h"

namespace ui {

TrophyRoadCells::Taken TrophyRoadCells::Take(RecyclingList& list, int row) {
  _originals.resize(std::max(_originals.size(), size_t(row) + 1));
  core::Ref<ListCell>& original = _originals[size_t(row)];
  const bool isNew = !original;
  if (isNew) {
    RectTransform& rect = RectTransform::Create("Row" + std::to_string(row), &list.GetTransform());
    rect.GetObject().SetActive(false);
    original = &rect.GetObject().Add<ListCell>();
  }
  return {list.Take(*original), isNew};
}

}  // namespace ui
