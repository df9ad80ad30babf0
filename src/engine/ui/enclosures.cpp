#include "engine/ui/enclosures.h"

#include "engine/ui/image.h"

namespace ui {

void RectMask::Begin(Painter& painter) {
  painter.PushClip(static_cast<RectTransform&>(GetTransform()).Rect(), softness);
}

void ShapeMask::Begin(Painter& painter) {
  const Image* image = shape ? shape.Get() : GetObject().Get<Image>();
  _masks = image != nullptr;
  if (!image) return;
  painter.SetPlace(image->GetTransform().LocalToWorld());
  Painter::Mask mask = image->AsMask();
  mask.inverted = inverted;
  painter.PushMask(mask);
}

void ShapeMask::End(Painter& painter) {
  if (_masks) painter.PopMask();
}

}  // namespace ui
