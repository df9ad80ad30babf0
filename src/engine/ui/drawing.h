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
  // `width` and `height` are in pixels. `area` is the part of the drawing that the picture shows, y down.
  Drawing(int width, int height, const core::Rect& area);

  // Fills a path with colours that run across its bounds.
  Drawing& Paint(const Path& path, const Fill& fill, float alpha = 1);
  // Fills a path with colours that run outwards from a middle, up to a radius.
  Drawing& PaintRadial(const Path& path, core::Vector2 middle, float radius, const Fill& fill,
                       float alpha = 1);
  // Draws lines along a path, with round ends and corners.
  Drawing& Line(const Path& path, float width, const Fill& fill, float alpha = 1);
  Drawing& PaintAndLine(const Path& path, const Fill& fill, float width, core::Color line) {
    return Paint(path, fill).Line(path, width, line);
  }

  // Moves, scales and turns everything that is drawn until the Pop.
  Drawing& Push(core::Vector2 offset, float scale = 1, float degrees = 0);
  Drawing& Pop();

  int Width() const { return _width; }
  int Height() const { return _height; }
  // Rows from the top down, in colours multiplied by their alpha.
  std::span<const std::array<uint8_t, 4>> Pixels() const { return _pixels; }

 private:
  struct Place {
    core::Vector2 x{1, 0}, y{0, 1}, origin;
    core::Vector2 operator()(core::Vector2 p) const { return origin + x * p.x + y * p.y; }
  };
  struct Outline;
  void Cover(const Outline& outline, float alpha, const auto& colorAt);
  void CoverAcross(const Outline& outline, const core::Rect& bounds, const Fill& fill, float alpha);
  Place ToPixels() const { return _places.back(); }

  int _width, _height;
  std::vector<std::array<uint8_t, 4>> _pixels;
  std::vector<Place> _places;
};

}  // namespace ui
