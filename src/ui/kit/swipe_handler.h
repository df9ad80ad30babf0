#pragma once

#include "engine/core/enumeration.h"
#include "engine/ui/pointers.h"

namespace ui {

ENUM(SwipeAxis, int32_t, Vertical, Horizontal)
ENUM(SwipeDirection, int32_t, Up, Down, Left, Right)

// Reports swipes to pagers. Horizontal directions are those of the view, not of the finger: a finger that
// moves right drags the page along and so shows what is further left.
class SwipeHandler : public core::Behaviour, public PressHandler, public DragHandler {
 public:
  CLONEABLE(SwipeHandler)

  static constexpr float SwipeMovementThreshold = 100;  // screen pixels

  SwipeAxis movementDirection = SwipeAxis::Horizontal;
  bool swipeOnClick = false;  // a click counts as a swipe from the clicked place to the target's centre
  core::Ref<RectTransform> targetTransform;

  core::Event<SwipeDirection> OnSwipe;

  bool AcceptsDrag(core::Vector2 direction) const override;
  void OnDragEnd(const Pointer& pointer) override { CalculateDirection(pointer.pressedAt, pointer.place); }
  void OnClick(const Pointer& pointer) override;

 private:
  void CalculateDirection(core::Vector2 start, core::Vector2 stop);
};

}  // namespace ui
