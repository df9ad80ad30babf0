#pragma once

#include "engine/ui/recycling_list.h"

namespace foundation {

// Beside a list: it comes to rest at a row, also when it was held still before it was let go, or stopped by a
// touch.
class SnapController : public core::Behaviour, public ui::DragHandler, public ui::PressHandler {
 public:
  CLONEABLE(SnapController)
  bool TakesDrag(core::Vector2) const override { return false; }  // the list does; this hears of it
  void OnDragBegin(const ui::Pointer&) override { List().snapping.on = false; }
  void OnDragEnd(const ui::Pointer&) override {
    List().snapping.on = true;
    SnapIfSlow();
  }
  void OnClick(const ui::Pointer&) override {
    if (List().snapping.on) SnapIfSlow();
  }

 private:
  ui::RecyclingList& List() const { return *GetObject().Get<ui::RecyclingList>(); }
  void SnapIfSlow() const {
    if (List().Velocity().Magnitude() <= List().snapping.below) List().Snap();
  }
};

}  // namespace foundation
