/*
 * Draws an image as a surface, a picture, or a picture over a surface. Paint settles which of them
 * there are and mirrors the surface for layouts that count from the right; PaintPicture then draws
 * the texture, or the sprite according to its type. The fill from SetFill tints a picture if there
 * is one, and otherwise replaces the surface's own.
 */
#include "engine/ui/image.h"

namespace ui {

using core::Rect;

Painter::Mask Image::AsMask() const { return {Area(), surface.radii, sprite.get()}; }

// Swaps a surface's corners and slants, for layouts that count from the right.
static Surface Mirrored(Surface surface) {
  std::swap(surface.radii[0], surface.radii[1]);
  std::swap(surface.radii[2], surface.radii[3]);
  std::swap(surface.slantLeft, surface.slantRight);
  // Slants change sign as well as side: left 5 and right 2 become left -2 and right -5.
  surface.slantLeft *= -1;
  surface.slantRight *= -1;
  return surface;
}

void Image::Paint(Painter& painter) {
  const Rect area = Area();
  const bool hasPicture = sprite || texture;
  const bool hasSurface = !surface.fill.IsClear() || surface.border > 0;
  if (hasPicture && !hasSurface) return PaintPicture(painter, area);
  Surface shown = GetRect().IsMirrored() ? Mirrored(surface) : surface;
  if (hasPicture) {
    painter.Draw(area, shown, color);
    return PaintPicture(painter, area);
  }
  // With neither a picture, a surface nor a fill this makes a white box, which the graphic's
  // colour then tints.
  if (_fill || !hasSurface) shown.fill = _fill.value_or(core::Color::White);
  painter.Draw(area, shown, color, Effects());
}

// Returns the part of an area that a texture fills without being stretched.
static Rect Kept(const Rect& area, const render::Texture& texture) {
  const core::Vector2 size(float(texture.Width()), float(texture.Height()));
  // The smaller ratio wins: a 400 x 400 texture in a 200 x 100 area is scaled by 0.25 to 100 x
  // 100, then centred.
  const core::Vector2 shown = size * std::min(area.width / size.x, area.height / size.y);
  return {area.Center().x - shown.x / 2, area.Center().y - shown.y / 2, shown.x, shown.y};
}

// For layouts that count from the right: returns the opposite arrow, or null for other pictures.
static std::shared_ptr<Sprite> Turned(const Sprite& sprite) {
  return sprite.name == "next"   ? Sprites::Find("back")
         : sprite.name == "back" ? Sprites::Find("next")
                                 : nullptr;
}

void Image::PaintPicture(Painter& painter, const Rect& area) {
  Fill tint = _fill.value_or(core::Color::White);
  // The calls below take no separate colour, so it is multiplied into a copy of each stop.
  for (Fill::Stop& stop : tint.stops) stop.color = stop.color * color;
  if (texture)
    return painter.Draw(preserveAspect ? Kept(area, *texture) : area, Picture{texture.get()}, tint,
                        surface.radii);

  const auto fit = preserveAspect ? Painter::Fit::Keep : Painter::Fit::Stretch;
  switch (type) {
    case Type::Simple: {
      const auto turned = GetRect().IsMirrored() ? Turned(*sprite) : nullptr;
      painter.Draw(area, turned ? *turned : *sprite, tint, fit, surface.radii, Effects());
      break;
    }
    case Type::Sliced: painter.DrawSliced(area, *sprite, tint, fillCenter); break;
    case Type::Tiled: painter.DrawTiled(area, *sprite, tint); break;
    case Type::Filled: {
      const float share = core::Clamp01(fillAmount);
      if (share <= 0) break;
      if (fillMethod == FillMethod::Radial) {
        const float degrees = share * 360;
        // Reversed, the sector ends at the top instead of starting there: a share of 0.25 covers
        // -90 to 0 degrees, not 0 to 90.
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
      // Clips instead of shrinking, so the picture isn't squeezed. An area from 10 to 210 with a
      // share of 0.25 shows 10 to 60, or 160 to 210 if reversed.
      painter.PushClip(shown);
      painter.Draw(area, *sprite, tint, fit, surface.radii);
      painter.PopClip();
    }
  }
}

}  // namespace ui
