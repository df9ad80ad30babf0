#pragma once

#include "engine/ui/recycling_list.h"

namespace ui {

// A list that scrolls up and down all over its parent. It has no delegate yet.
RecyclingList& CreateList(core::Transform& parent, float spacing = 16);

// An empty row for it to copy.
ListCell& CreateListCell(RecyclingList& list, std::string name);

}  // namespace ui
