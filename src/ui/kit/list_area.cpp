/*
 * Assembles the objects of a scrolling list: a masked touch area with the content inside it, and
 * inactive rows that serve as patterns.
 */
#include "ui/kit/list_area.h"

#include "engine/ui/enclosures.h"

namespace ui {

RecyclingList& CreateList(core::Transform& parent, float spacing) {
  RectTransform& area = RectTransform::Create("list", &parent);
  area.Fill();
  area.GetObject().Add<TouchArea>();
  area.GetObject().Add<RectMask>();
  auto& list = area.GetObject().Add<RecyclingList>();
  RectTransform& content = RectTransform::Create("content", &area);
  // Anchors and pivot lie at the top, so the content grows downwards when its height changes.
  content.SetAnchors({0, 1}, {1, 1});
  content.SetPivot({0.5f, 1});
  list.SetContent(content);
  list.spacing = list.insetEnd = spacing;
  return list;
}

ListCell& CreateListCell(RecyclingList& list, std::string name) {
  RectTransform& cell = RectTransform::Create(std::move(name), &list.GetTransform());
  // The pattern hangs on the list itself, not on its content, and would be seen there if it were
  // active.
  cell.GetObject().SetActive(false);
  return cell.GetObject().Add<ListCell>();
}

}  // namespace ui
