#pragma once

#include "engine/ui/recycling_list.h"

namespace foundation {

// Belongs on the same object as a RecyclingList. From the first drag on, the list comes to rest at a row, and
// snaps to it as soon as a slow drag ends or a touch stops it.
class SnapController : public core::Behaviour, public ui::DragHandler, public ui::PressHandler {
 public:
  CLONEABLE(SnapController)
  bool AcceptsDrag(core::Vector2) const override { return false; }  // the list takes it; this only listens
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
