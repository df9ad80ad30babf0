/*
 * Turns swipes and calls into page changes. The current index and the count live in the
 * BulletGroupView on the same object, and each move goes through MoveToPosition, which ignores an
 * index out of range.
 */
#include "ui/kit/paginator.h"

namespace ui {

Paginator& Paginator::Create(core::Transform& parent, core::SceneObject& pages) {
  auto& paginator = BulletGroupView::Create(parent, "Paginator").GetObject().Add<Paginator>();
  // A swipe handler that the pages already have is reused.
  auto* swipes = pages.Get<SwipeHandler>();
  (swipes ? *swipes : pages.Add<SwipeHandler>()).OnSwipe.Add<&Paginator::OnSwipe>(&paginator);
  return paginator;
}

void Paginator::Setup(int maxLength, bool isCircular) {
  _isCircular = isCircular;
  _enableSwipePagination = true;  // the former pages may have been replaced while they moved
  // A single page counts as 0, so even MoveToPosition(0) does nothing then.
  Bullets().SetPagesNumber(maxLength < 2 ? 0 : maxLength);
}

void Paginator::MoveNext() {
  if (GetCurrentPosition() + 1 < Count())
    MoveToPosition(GetCurrentPosition() + 1);
  else if (_isCircular)
    MoveToPosition(0, true);
}

void Paginator::MovePrevious() {
  if (GetCurrentPosition() > 0)
    MoveToPosition(GetCurrentPosition() - 1);
  else if (_isCircular)
    MoveToPosition(Count() - 1, true);
}

void Paginator::MoveToPosition(int position, bool wrapped) {
  if (position < 0 || position >= Count()) return;
  // The flag and the dots are updated before Moved is raised, so its handlers can read both.
  _lastMoveWrapped = wrapped;
  Bullets().SetSelected(position);
  Moved.Raise(position);
}

void Paginator::OnSwipe(SwipeDirection direction) {
  if (!_enableSwipePagination || !IsRunning()) return;
  const bool mirrored = RectTransform::Of(&GetTransform())->IsMirrored();
  if (direction == (mirrored ? SwipeDirection::Left : SwipeDirection::Right)) MoveNext();
  if (direction == (mirrored ? SwipeDirection::Right : SwipeDirection::Left)) MovePrevious();
}

}  // namespace ui
