/*
 * Compares the side edges of two world rectangles each frame and, after an overflow, keeps giving
 * the target the bounds' x.
 */
#include "ui/kit/rect_centralizer.h"

#include "engine/ui/rect_transform.h"

namespace ui {

void RectCentralizer::Update() {
  if (!Bounds || !Target) return;
  const core::Rect bounds = Bounds->WorldRect(), target = Target->WorldRect();
  _overflew |= target.XMin() < bounds.XMin() || target.XMax() > bounds.XMax();
  if (!_overflew) return;
  core::Vector3 position = Target->Position();
  position.x = Bounds->Position().x;
  Target->SetPosition(position);
}

}  // namespace ui
