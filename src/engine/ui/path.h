#pragma once

#include "engine/core/rect.h"

namespace ui {

// The outlines of a drawing, y down. They can also be read from text, in the commands of vector files:
//
//   Path("M-30 -34H-46Q-46 2 -22 6").Circle({0, 10}, 5)
//
// M move, L line, H V along an axis, Q C curves, A arc, Z close; small letters are relative.
class Path {
 public:
  Path() = default;
  Path(std::string_view commands);  // throws core::Format
  Path(const char* commands) : Path(std::string_view(commands)) {}

  Path& MoveTo(core::Vector2 to);
  Path& LineTo(core::Vector2 to);
  Path& CurveTo(core::Vector2 control, core::Vector2 to);
  Path& CurveTo(core::Vector2 control1, core::Vector2 control2, core::Vector2 to);
  Path& ArcTo(core::Vector2 radii, float degrees, bool large, bool clockwise, core::Vector2 to);
  Path& Close();

  Path& Box(const core::Rect& box, float radius = 0);
  Path& Circle(core::Vector2 middle, float radius) { return Ellipse(middle, {radius, radius}); }
  Path& Ellipse(core::Vector2 middle, core::Vector2 radii);
  Path& Star(core::Vector2 middle, int points, float radius, float innerRadius);

  enum class Point : uint8_t { Control, On, CubicControl };
  struct Contour {
    std::vector<core::Vector2> points;
    std::vector<Point> kinds;
    bool closed = false;
  };
  const std::vector<Contour>& Contours() const { return _contours; }
  core::Rect Bounds() const;  // of all points, including those that only steer curves

 private:
  void Add(core::Vector2 point, Point kind);
  core::Vector2 At() const;
  std::vector<Contour> _contours;
};

}  // namespace ui
