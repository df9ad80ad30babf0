#pragma once

#include "engine/core/scene_object.h"
#include "engine/ui/recycling_list.h"

namespace ui {

// Creates a vertically scrolling list that fills `parent`. The caller sets its delegate.
RecyclingList& CreateList(core::Transform& parent, float spacing = 16);

// Creates an empty row, which the list can copy.
ListCell& CreateListCell(RecyclingList& list, std::string name);

// Returns the widget on a list's row. The first call for a row creates it.
template <class T>
T& WidgetOn(ListCell& cell) {
  const core::Siblings& widgets = cell.GetTransform().Children();
  return widgets.Count() > 0 ? *widgets[0].GetObject().template Get<T>() : T::Create(cell);
}

}  // namespace ui
