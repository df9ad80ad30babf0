#pragma once

#include "engine/ui/recycling_list.h"
#include "ui/theme/widgets.h"

namespace ui {

// A list that always shows the player's own row: while the row is scrolled out of sight, a copy of it stays
// at the edge beyond which it lies.
//
//   PinnedList& list = PinnedList::Create(page);
//   list.GetScroll().SetDelegate(this);
//   PlayerRowView& copy = PlayerRowView::Create(list.Pinned());
//   copy.Clicked.Add<&RankingView::JumpToPlayer>(this);
//   list.SetOwnRow(12);  // after each reload
class PinnedList : public core::Behaviour {
 public:
  static PinnedList& Create(theme::Parent parent, float rowHeight);  // fills `parent`

  RecyclingList& GetScroll() const { return *_list; }
  RectTransform& Pinned() const { return *_pinned; }
  bool pinsAbove = true;  // false: only at the lower edge
  float ownRowAt = 0.5f;  // where JumpToOwnRow puts the row: from 0, the top, to 1

  void SetOwnRow(std::optional<int> row);  // none: there is nothing to pin
  void JumpToOwnRow(bool animated = true);

 protected:
  void LateUpdate() override;

 private:
  core::Ref<RecyclingList> _list;
  core::Ref<RectTransform> _pinned;
  std::optional<int> _ownRow;
};

}  // namespace ui
