#pragma once

#include "engine/ui/recycling_list.h"

namespace ui {

// Keeps a list's cells with their rows: once all rows were seen, scrolling creates and fills no more cells.
class TrophyRoadCells {
 public:
  // The row's own cell. `IsNew`: the cell is still empty.
  struct Taken {
    ListCell& Cell;
    bool IsNew;
  };
  Taken Take(RecyclingList& list, int row);

 private:
  std::vector<core::Ref<ListCell>> _originals;  // one for each row
};

}  // namespace ui
