/*
 * Finds the rectangle that a graphic draws in, tests touches against it and passes on changes of
 * the wanted size.
 */
#include "engine/ui/graphic.h"

#include "engine/core/error.h"

namespace ui {

RectTransform& Graphic::GetRect() const {
  RectTransform* rect = RectTransform::Of(&GetTransform());
  if (!rect) throw core::InvalidOperation(GetObject().name + " has no rectangle to draw in");
  return *rect;
}

bool Graphic::Covers(core::Vector2 point) const {
  const core::Rect area = Area();
  // The margin counts on both sides: with 10, an area from 0 to 100 reaches from -10 to 110.
  return core::Rect{area.x - touchMargin, area.y - touchMargin, area.width + 2 * touchMargin,
                    area.height + 2 * touchMargin}
      .Contains(point);
}

void Graphic::SizeChanged() { GetRect().ContentChanged(); }

TouchArea::~TouchArea() = default;

}  // namespace ui
