/*
 * Compares the own row with the list's visible range in each LateUpdate and moves the pinned copy
 * to the edge beyond which the row lies. SetOwnRow runs the same check at once, so the copy is
 * right without waiting for the next frame.
 */
#include "ui/kit/pinned_list.h"

#include "ui/kit/list_area.h"

namespace ui {

PinnedList& PinnedList::Create(theme::Parent parent, float rowHeight) {
  RectTransform& whole = RectTransform::Create("PinnedList", &parent.transform);
  whole.Fill();
  auto& list = whole.GetObject().Add<PinnedList>();
  list._list = &CreateList(whole);
  list._pinned = &RectTransform::Create("Pinned", &whole);
  list._pinned->SetSizeDelta({0, rowHeight});
  list._pinned->GetObject().SetActive(false);
  return list;
}

void PinnedList::SetOwnRow(std::optional<int> row) {
  _ownRow = row;
  LateUpdate();
}

void PinnedList::JumpToOwnRow(bool animated) {
  if (_ownRow)
    _list->Jump(*_ownRow, {.listOffset = ownRowAt, .cellOffset = ownRowAt, .seconds = animated ? 0.75f : 0});
}

void PinnedList::LateUpdate() {
  const bool isAbove = _ownRow && *_ownRow < _list->FirstVisible();
  // While LastVisible is negative nothing counts as below, or even row 0 would seem to lie past
  // the end.
  const bool isAway =
      (isAbove && pinsAbove) || (_ownRow && _list->LastVisible() >= 0 && *_ownRow > _list->LastVisible());
  _pinned->GetObject().SetActive(isAway);
  if (!isAway) return;
  const float edge = isAbove ? 1 : 0;
  _pinned->SetAnchors({0, edge}, {1, edge});
  _pinned->SetPivot({0.5f, edge});
  _pinned->SetOffset({});
}

}  // namespace ui
