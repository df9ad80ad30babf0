#pragma once

#include "engine/ui/path.h"
#include "engine/ui/surface.h"

namespace ui {

// A small picture drawn by code: icons, badges, portraits. Works without a graphics context.
//
//   drawing.Paint(Path().Circle({0, 0}, 46), {light, dark});
//   drawing.Line("M-20 0L-4 16L24 -16", 12, Color::White);
class Drawing {
 public:
  // Pixels, and the rectangle of the drawing that they show, y down.
  Drawing(int width, int height, const core::Rect& area);

  // Colours run across the path's bounds.
  Drawing& Paint(const Path& path, const Fill& fill, float alpha = 1);
  // From a middle outwards to a radius.
  Drawing& PaintRound(const Path& path, core::Vector2 middle, float radius, const Fill& fill,
                      float alpha = 1);
  // With round ends and corners.
  Drawing& Line(const Path& path, float width, const Fill& fill, float alpha = 1);
  Drawing& PaintAndLine(const Path& path, const Fill& fill, float width, core::Color line) {
    return Paint(path, fill).Line(path, width, line);
  }

  // What follows is turned, scaled and moved, until the Pop.
  Drawing& Push(core::Vector2 offset, float scale = 1, float degrees = 0);
  Drawing& Pop();

  int Width() const { return _width; }
  int Height() const { return _height; }
  // From the top down, multiplied by their alpha.
  std::span<const std::array<uint8_t, 4>> Pixels() const { return _pixels; }

 private:
  struct Place {
    core::Vector2 x{1, 0}, y{0, 1}, origin;
    core::Vector2 operator()(core::Vector2 p) const { return origin + x * p.x + y * p.y; }
  };
  struct Outline;
  using Color = std::function<core::Color(core::Vector2 pixel)>;
  void Cover(const Outline& outline, const Color& color, float alpha);
  Color Across(const core::Rect& bounds, const Fill& fill) const;
  Place ToPixels() const { return _places.back(); }

  int _width, _height;
  std::vector<std::array<uint8_t, 4>> _pixels;
  std::vector<Place> _places;
};

}  // namespace ui
