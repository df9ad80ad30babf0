/*
 * Turns path text in the style of SVG, or direct calls, into contours: points with a parallel list
 * of kinds that tells points on the curve from control points. The constructor takes a command
 * letter from Reader, fetches its numbers and calls the builder methods, which start a contour in
 * MoveTo or append through Add. Arcs, boxes and ellipses are reduced to lines and cubic curves, so
 * no arc is stored. A contour has to be started by MoveTo before anything is appended, or Add
 * throws.
 */
#include "engine/ui/path.h"

#include "engine/core/error.h"

namespace ui {

using core::Vector2;

namespace {

// Reads "12-3.5.5" as 12, -3.5 and .5.
class Reader {
 public:
  explicit Reader(std::string_view text) : _text(text), _left(text) {}

  // Gives 0 at the end of the text. Without a letter the last command repeats, except that a move
  // goes on as lines: "M0 0 5 5" moves to (0, 0), then draws to (5, 5).
  char Command(char last) {
    Skip();
    if (_left.empty()) return 0;
    if (std::isalpha(static_cast<unsigned char>(_left[0]))) {
      const char command = _left[0];
      _left.remove_prefix(1);
      return command;
    }
    return last == 'M' ? 'L' : last == 'm' ? 'l' : last;
  }
  float Number() {
    Skip();
    float value = 0;
    const auto [end, error] = std::from_chars(_left.data(), _left.data() + _left.size(), value);
    if (error != std::errc()) Fail();
    _left.remove_prefix(size_t(end - _left.data()));
    return value;
  }
  // Takes a single character, because Number would read "0110" as 110 instead of the flags 0 and 1
  // and the coordinate 10.
  bool Flag() {  // flags may stand without a gap
    Skip();
    if (_left.empty() || (_left[0] != '0' && _left[0] != '1')) Fail();
    const bool on = _left[0] == '1';
    _left.remove_prefix(1);
    return on;
  }
  Vector2 Point() {
    const float x = Number();
    return {x, Number()};
  }
  [[noreturn]] void Fail() const { throw core::Format("not a path: " + std::string(_text)); }

 private:
  void Skip() {
    while (!_left.empty() && (_left[0] == ' ' || _left[0] == ',' || _left[0] == '\n')) _left.remove_prefix(1);
  }
  std::string_view _text, _left;
};

}  // namespace

Path::Path(std::string_view commands) {
  Reader reader(commands);
  char last = 0;
  while (const char command = reader.Command(last)) {
    const bool relative = std::islower(static_cast<unsigned char>(command));
    // Fixed once per command, so a curve's controls and end all count from where the command
    // began: after "M10 10", "q5 0 5 5" has its control at (15, 10) and its end at (15, 15).
    const Vector2 from = relative && !_contours.empty() ? At() : Vector2::Zero;
    switch (std::toupper(static_cast<unsigned char>(command))) {
      case 'M': MoveTo(from + reader.Point()); break;
      case 'L': LineTo(from + reader.Point()); break;
      case 'H': LineTo({from.x + reader.Number(), At().y}); break;
      case 'V': LineTo({At().x, from.y + reader.Number()}); break;
      case 'Q': {
        // Read in a statement of its own, because C++ leaves open the order in which a call's
        // arguments are evaluated.
        const Vector2 control = from + reader.Point();
        CurveTo(control, from + reader.Point());
        break;
      }
      case 'C': {
        const Vector2 first = from + reader.Point(), second = from + reader.Point();
        CurveTo(first, second, from + reader.Point());
        break;
      }
      case 'A': {
        const Vector2 radii = reader.Point();
        const float degrees = reader.Number();
        const bool large = reader.Flag(), clockwise = reader.Flag();
        ArcTo(radii, degrees, large, clockwise, from + reader.Point());
        break;
      }
      case 'Z':
        // Z reads no numbers, so a stray one after it would repeat Z for ever without being
        // consumed.
        if (last == command) reader.Fail();
        Close();
        break;
      default: reader.Fail();
    }
    last = command;
  }
}

void Path::Add(Vector2 point, Point kind) {
  if (_contours.empty()) throw core::InvalidOperation("a path begins with a move");
  // Drawing on after a close opens a new contour at the closed one's start, which is also what At
  // reports.
  if (_contours.back().closed) MoveTo(_contours.back().points.front());
  _contours.back().points.push_back(point);
  _contours.back().kinds.push_back(kind);
}

Vector2 Path::At() const {
  if (_contours.empty()) return {};
  const Contour& last = _contours.back();
  return last.closed ? last.points.front() : last.points.back();
}

Path& Path::MoveTo(Vector2 to) {
  _contours.push_back({{to}, {Point::On}});
  return *this;
}
Path& Path::LineTo(Vector2 to) {
  Add(to, Point::On);
  return *this;
}
Path& Path::CurveTo(Vector2 control, Vector2 to) {
  Add(control, Point::Control);
  return LineTo(to);
}
Path& Path::CurveTo(Vector2 control1, Vector2 control2, Vector2 to) {
  Add(control1, Point::CubicControl);
  Add(control2, Point::CubicControl);
  return LineTo(to);
}
Path& Path::Close() {
  if (!_contours.empty()) _contours.back().closed = true;
  return *this;
}

// Finds the arc's middle from its ends, then adds the arc in pieces of up to a quarter turn.
Path& Path::ArcTo(Vector2 radii, float degrees, bool large, bool clockwise, Vector2 to) {
  const Vector2 from = At();
  radii = {std::abs(radii.x), std::abs(radii.y)};
  // Equal ends must leave here, as they would make the divisor a below 0.
  if (radii.x == 0 || radii.y == 0 || from == to) return LineTo(to);
  const float turn = degrees * core::kDegreesToRadians, c = std::cos(turn), s = std::sin(turn);
  const Vector2 half = (from - to) / 2;
  // Half the chord in the ellipse's own, unturned axes: seen from the chord's middle, the arc
  // starts at p and ends at -p.
  const Vector2 p{c * half.x + s * half.y, -s * half.x + c * half.y};
  // Above 1, the ellipse is too small to reach both ends. With radii of 5 and ends 20 apart it is
  // 4, so the radii grow to 10.
  const float stretch = p.x * p.x / (radii.x * radii.x) + p.y * p.y / (radii.y * radii.y);
  if (stretch > 1) radii *= std::sqrt(stretch);
  const float a = radii.x * radii.x * p.y * p.y + radii.y * radii.y * p.x * p.x;
  const float b = radii.x * radii.x * radii.y * radii.y;
  // Two middles are possible, and the sign picks one. After a stretch, rounding could put a
  // negative number under the root, hence the max. From (0, 0) to (1, 1) with radii of 1, small
  // and clockwise, k is 1 and the middle is (0, 1).
  const float k = std::sqrt(std::max(0.f, (b - a) / a)) * (large == clockwise ? -1.f : 1.f);
  const Vector2 m{k * radii.x * p.y / radii.y, -k * radii.y * p.x / radii.x};
  const Vector2 middle = Vector2{c * m.x - s * m.y, s * m.x + c * m.y} + (from + to) / 2;
  const float start = std::atan2((p.y - m.y) / radii.y, (p.x - m.x) / radii.x);
  float sweep = std::atan2((-p.y - m.y) / radii.y, (-p.x - m.x) / radii.x) - start;
  // Clockwise means a growing angle, which looks clockwise where y points down. A full turn gives
  // the sweep the wanted sign.
  if (clockwise && sweep < 0) sweep += 2 * core::kPi;
  if (!clockwise && sweep > 0) sweep -= 2 * core::kPi;

  const auto place = [&](Vector2 onCircle) {
    const Vector2 q = Scale(onCircle, radii);
    return middle + Vector2{c * q.x - s * q.y, s * q.x + c * q.y};
  };
  // The small subtraction keeps a quarter turn in one piece when rounding has left it just above
  // 1.
  const int pieces = int(std::ceil(std::abs(sweep) / (core::kPi / 2) - 1e-3f));
  // On the unit circle, a cubic with handles this long closely follows the arc: about 0.552 for a
  // quarter turn. A negative step makes it negative too, which points the handles along the arc.
  const float step = sweep / float(std::max(pieces, 1)), reach = 4.f / 3 * std::tan(step / 4);
  for (int i = 0; i < pieces; ++i) {
    const float t0 = start + step * float(i), t1 = t0 + step;
    const Vector2 p0{std::cos(t0), std::sin(t0)}, p1{std::cos(t1), std::sin(t1)};
    // The last piece ends on the given point itself, so rounding errors don't carry over into what
    // is drawn next.
    CurveTo(place(p0 + Vector2{-p0.y, p0.x} * reach), place(p1 - Vector2{-p1.y, p1.x} * reach),
            i + 1 == pieces ? to : place(p1));
  }
  return *this;
}

Path& Path::Box(const core::Rect& b, float radius) {
  // At most half the shorter side: a box of 40 by 10 with a radius of 20 gets 5.
  const float r = std::min({radius, b.width / 2, b.height / 2});
  if (r <= 0) return MoveTo(b.Min()).LineTo({b.XMax(), b.y}).LineTo(b.Max()).LineTo({b.x, b.YMax()}).Close();
  const Vector2 radii{r, r};
  MoveTo({b.x + r, b.y}).LineTo({b.XMax() - r, b.y}).ArcTo(radii, 0, false, true, {b.XMax(), b.y + r});
  LineTo({b.XMax(), b.YMax() - r}).ArcTo(radii, 0, false, true, {b.XMax() - r, b.YMax()});
  LineTo({b.x + r, b.YMax()}).ArcTo(radii, 0, false, true, {b.x, b.YMax() - r});
  return LineTo({b.x, b.y + r}).ArcTo(radii, 0, false, true, {b.x + r, b.y}).Close();
}

// Two half turns, because ArcTo would reduce a single arc that ends where it starts to a line.
Path& Path::Ellipse(Vector2 m, Vector2 radii) {
  return MoveTo({m.x - radii.x, m.y})
      .ArcTo(radii, 0, false, true, {m.x + radii.x, m.y})
      .ArcTo(radii, 0, false, true, {m.x - radii.x, m.y})
      .Close();
}

// Five points give ten corners, 36 degrees apart, that alternate between the radii and begin at
// the lowest y. Needs at least one point, or Close would apply to the contour before it.
Path& Path::Star(Vector2 middle, int points, float radius, float innerRadius) {
  for (int i = 0; i < points * 2; ++i) {
    const float angle = float(i) * core::kPi / float(points), reach = i % 2 ? innerRadius : radius;
    const Vector2 at = middle + Vector2{std::sin(angle), -std::cos(angle)} * reach;
    i ? LineTo(at) : MoveTo(at);
  }
  return Close();
}

// Counts control points too, so the result encloses the curves but may be larger: "M0 0Q5 10 10 0"
// peaks at y = 5, yet the bounds reach 10.
core::Rect Path::Bounds() const {
  if (_contours.empty()) return {};
  Vector2 low = _contours[0].points[0], high = low;
  for (const Contour& contour : _contours)
    for (const Vector2 point : contour.points) {
      low = Min(low, point);
      high = Max(high, point);
    }
  return core::Rect::MinMax(low, high);
}

}  // namespace ui
