/*
 * Encloses a subtree with a clip or a mask: Begin pushes state on the painter and End pops it, so
 * the two must come in pairs. AdmitsTouch answers for a point in world space.
 */
#include "engine/ui/enclosures.h"

#include "engine/ui/image.h"

namespace ui {
namespace {

bool Covers(const RectTransform& rect, core::Vector2 worldPoint) {
  const core::Vector3 local = rect.ToLocal({worldPoint.x, worldPoint.y, 0});
  return rect.Rect().Contains({local.x, local.y});
}

}  // namespace

void RectMask::Begin(Painter& painter) {
  painter.PushClip(static_cast<RectTransform&>(GetTransform()).Rect(), softness);
}

bool RectMask::AdmitsTouch(core::Vector2 point) const {
  return Covers(static_cast<RectTransform&>(GetTransform()), point);
}

const Image* ShapeMask::Shape() const { return shape ? shape.Get() : GetObject().Get<Image>(); }

void ShapeMask::OnCloned(const core::Copies& copies) { copies.Follow(shape); }

void ShapeMask::Begin(Painter& painter) {
  const Image* image = Shape();
  // End pops only what Begin pushed, even if the image has changed in between.
  _masks = image != nullptr;
  if (!image) return;
  painter.SetTransform(image->GetTransform().LocalToWorld());
  Painter::Mask mask = image->AsMask();
  mask.inverted = inverted;
  painter.PushMask(mask);
}

void ShapeMask::End(Painter& painter) {
  if (_masks) painter.PopMask();
}

bool ShapeMask::AdmitsTouch(core::Vector2 point) const {
  const Image* image = Shape();
  // Without an image every touch passes. If inverted, a point inside gives true != true, so it is
  // refused.
  return !image || Covers(image->GetRect(), point) != inverted;
}

Enclosure::~Enclosure() = default;

Group::~Group() = default;

}  // namespace ui
