#pragma once

#include "engine/ui/recycling_list.h"
#include "ui/theme/widgets.h"

namespace ui {

// A list with one row that matters most: the player's own. While it is out of sight, a copy of it stays at the edge
// beyond which it lies.
//
//   PinnedList& list = PinnedList::Create(page);
//   list.GetScroll().SetDelegate(this);
//   PlayerRowView& copy = PlayerRowView::Create(list.Pinned());
//   copy.Clicked.Add<&RankingView::JumpToPlayer>(this);
//   list.SetOwnRow(12);  // after each reload
class PinnedList : public core::Behaviour {
 public:
  static PinnedList& Create(theme::Parent parent, float rowHeight);  // all over its parent

  RecyclingList& GetScroll() const { return *_list; }
  RectTransform& Pinned() const { return *_pinned; }
  bool pinsAbove = true;  // false: only at the lower edge
  float ownRowAt = 0.5f;  // where a jump puts it: from 0, the top, to 1

  void SetOwnRow(std::optional<int> row);   // none: there is nothing to pin
  void JumpToOwnRow(bool animated = true);

 protected:
  void LateUpdate() override;

 private:
  core::Ref<RecyclingList> _list;
  core::Ref<RectTransform> _pinned;
  std::optional<int> _ownRow;
};

}  // namespace ui
