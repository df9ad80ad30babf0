#include "engine/ui/graphic.h"

#include "engine/core/error.h"

namespace ui {

RectTransform& Graphic::GetRect() const {
  auto* rect = dynamic_cast<RectTransform*>(&GetTransform());
  if (!rect) throw core::InvalidOperation(GetObject().name + " has no rectangle to draw in");
  return *rect;
}

}  // namespace ui
