#pragma once

#include "engine/core/scene_object.h"
#include "engine/ui/recycling_list.h"

namespace ui {

// A list that scrolls up and down all over its parent. It has no delegate yet.
RecyclingList& CreateList(core::Transform& parent, float spacing = 16);

// An empty row for it to copy.
ListCell& CreateListCell(RecyclingList& list, std::string name);

// What stands on such a row. It is made when the row is first shown.
template <class T>
T& WidgetOn(ListCell& cell) {
  const core::Siblings& widgets = cell.GetTransform().Children();
  return widgets.Count() > 0 ? *widgets[0].GetObject().template Get<T>() : T::Create(cell);
}

}  // namespace ui
