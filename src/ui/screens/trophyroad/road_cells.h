#pragma once

#include "engine/ui/recycling_list.h"

namespace ui {

// Cells of a list that stay with their rows: once they have all been seen, scrolling makes and fills nothing more.
class TrophyRoadCells {
 public:
  // The row's own one. `isNew`: it is still empty.
  struct Taken {
    ListCell& Cell;
    bool IsNew;
  };
  Taken Take(RecyclingList& list, int row);

 private:
  std::vector<core::Ref<ListCell>> _originals;  // one for each row
};

}  // namespace ui
