/*
 * Turns the way from press to release, or from a click to the target's centre, into a direction if
 * it is long enough along the chosen axis.
 */
#include "ui/kit/swipe_handler.h"

namespace ui {

bool SwipeHandler::AcceptsDrag(core::Vector2 direction) const {
  // A drag at exactly 45 degrees counts as vertical.
  return (std::abs(direction.x) > std::abs(direction.y)) == (movementDirection == SwipeAxis::Horizontal);
}

void SwipeHandler::OnClick(const Pointer& pointer) {
  if (swipeOnClick && targetTransform)
    CalculateDirection(pointer.pressedAt, targetTransform->WorldRect().Center());
}

void SwipeHandler::CalculateDirection(core::Vector2 start, core::Vector2 stop) {
  // The threshold is in pixels, so both ends are converted first. Exactly 100 raises nothing.
  const core::Vector2 way = Pointers::ToPixels(stop) - Pointers::ToPixels(start);
  const bool vertical = movementDirection == SwipeAxis::Vertical;
  const float travel = vertical ? way.y : way.x;
  if (travel > SwipeMovementThreshold) OnSwipe.Raise(vertical ? SwipeDirection::Up : SwipeDirection::Left);
  if (travel < -SwipeMovementThreshold)
    OnSwipe.Raise(vertical ? SwipeDirection::Down : SwipeDirection::Right);
}

}  // namespace ui
