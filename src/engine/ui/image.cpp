#include "engine/ui/image.h"

namespace ui {

using core::Rect;

Painter::Mask Image::AsMask() const { return {Area(), surface.radii, sprite.get()}; }

void Image::Paint(Painter& painter) {
  const Rect area = Area();
  const bool hasPicture = sprite || texture;
  const bool hasSurface = !surface.fill.IsClear() || surface.border > 0;
  if (hasPicture) {
    if (hasSurface) painter.Draw(area, surface, color);
    return PaintPicture(painter, area);
  }
  Surface shown = surface;
  if (_fill || !hasSurface) shown.fill = _fill.value_or(core::Color::White);
  painter.Draw(area, shown, color, Effects());
}

// As much of an area as a texture fills without being stretched.
static Rect Kept(const Rect& area, const render::Texture& texture) {
  const core::Vector2 size(float(texture.Width()), float(texture.Height()));
  const core::Vector2 shown = size * std::min(area.width / size.x, area.height / size.y);
  return {area.Center().x - shown.x / 2, area.Center().y - shown.y / 2, shown.x, shown.y};
}

void Image::PaintPicture(Painter& painter, const Rect& area) {
  Fill tint = _fill.value_or(core::Color::White);
  for (Fill::Stop& stop : tint.stops) stop.color = stop.color * color;
  if (texture)
    return painter.Draw(preserveAspect ? Kept(area, *texture) : area, Picture{texture.get()}, tint,
                        surface.radii);

  const auto fit = preserveAspect ? Painter::Fit::Keep : Painter::Fit::Stretch;
  switch (type) {
    case Type::Simple: painter.Draw(area, *sprite, tint, fit, surface.radii, Effects()); break;
    case Type::Sliced: painter.DrawSliced(area, *sprite, tint, fillCenter); break;
    case Type::Tiled: painter.DrawTiled(area, *sprite, tint); break;
    case Type::Filled: {
      const float share = core::Clamp01(fillAmount);
      if (share <= 0) break;
      if (fillMethod == FillMethod::Radial) {
        const float degrees = share * 360;
        painter.DrawSector(area, sprite.get(), tint, fillReversed ? -degrees : 0, degrees);
        break;
      }
      Rect shown = area;
      if (fillMethod == FillMethod::Horizontal) {
        shown.width *= share;
        if (fillReversed) shown.x = area.XMax() - shown.width;
      } else {
        shown.height *= share;
        if (fillReversed) shown.y = area.YMax() - shown.height;
      }
      painter.PushClip(shown);
      painter.Draw(area, *sprite, tint, fit, surface.radii);
      painter.PopClip();
    }
  }
}

}  // namespace ui
