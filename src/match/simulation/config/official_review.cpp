/*
 * Judges a bounce by the elliptic mark the ball leaves: in or out, close to a line, or how far
 * from one. FromBounce makes the ellipse, and the other functions build a Mark from it once the
 * centre alone has not settled the answer. Mark rewrites a court line in the ellipse's own axes,
 * where crossing and distance have closed formulas.
 */
#include "match/simulation/config/official_review.h"

#include "engine/core/functions.h"

namespace match::official_review {

using core::Rect;
using core::Vector2;

namespace {

constexpr float kInfinity = std::numeric_limits<float>::infinity();

// A court line in the ellipse's own coordinates: v = m·u + n, u across the direction of travel, v along it.
struct Line {
  float m, n;
};

enum Side { Left, Right, Top, Bottom };

// The ball's mark, with the calculations that all tests share.
class Mark {
 public:
  // Keeps references, so the ball and the rectangle must outlive the mark.
  Mark(const BallEllipse& ball, const Rect& bounds) : _ball(ball), _bounds(bounds) {
    const float a = core::Atan2(ball.Alignment.y, ball.Alignment.x);
    constexpr float quarter = 1.5707964f, half = 3.1415927f, threeQuarters = 4.712389f;
    // The u axis lies a quarter turn clockwise from the travel, which puts v along it: travel
    // towards +y has a = 90°, so theta = 0. The other branch adds a full turn, which changes
    // neither sine nor cosine.
    const float theta = -half < a && a < -quarter ? a + threeQuarters : a - quarter;
    _sin = core::Sin(theta);
    _cos = core::Cos(theta);
  }

  bool Crosses(Side side) const {
    const auto [m, n] = LineOf(side);
    const float x = _ball.Position.x, p = _ball.P, q = _ball.Q;
    const bool vertical = side == Left || side == Right;
    // Here the line is parallel to the travel, so the mark reaches p sideways. The sign of x gives
    // the direction, assuming the line lies between the centre and x = 0: with p = 0.08, a centre
    // at 4.15 reaches a line at 4.1, as 4.07 < 4.1.
    if (vertical && m == kInfinity && x != 0) return x > 0 ? x - p < Place(side) : x + p > Place(side);
    // Putting v = m·u + n into u²/p² + v²/q² = 1 gives a quadratic in u, whose roots are the
    // crossing points.
    const float discriminant = 4 * p * p * q * q * (q * q + p * p * m * m - n * n);
    // Written this way, NaN counts as a miss too.
    if (!(discriminant >= 0)) return false;
    const float root = std::sqrt(discriminant), divisor = 2 * (q * q + p * p * m * m);
    const float u1 = (-2 * p * p * m * n + root) / divisor, u2 = (-2 * p * p * m * n - root) / divisor;
    const Vector2 first = ToCourt(u1, m * u1 + n), second = ToCourt(u2, m * u2 + n);
    // Only the rectangle's edge counts, not the line beyond its corners.
    if (vertical)
      return !(first.y > _bounds.YMax() && second.y > _bounds.YMax()) &&
             !(first.y < _bounds.YMin() && second.y < _bounds.YMin());
    return !(first.x > _bounds.XMax() && second.x > _bounds.XMax()) &&
           !(first.x < _bounds.XMin() && second.x < _bounds.XMin());
  }

  float Distance(Side side) const {
    const auto [m, n] = LineOf(side);
    const float x = _ball.Position.x;
    if (m == kInfinity) return std::abs(x - Place(side));
    const float c = std::sqrt(m * m * _ball.P * _ball.P + _ball.Q * _ball.Q), s = std::sqrt(m * m + 1);
    // The ellipse's tangents of slope m pass through v = c and v = -c; this is the gap from the
    // line to the nearer one. With m = 0, q = 0.12 and n = 0.2 it is 0.08. It carries no sign: a
    // line through the mark at n = 0.05 gives 0.07.
    return std::min(std::abs(n - c), std::abs(n + c)) / s;
  }

  // Returns the lines nearest to a centre outside the rectangle: two at a corner, else one line twice.
  std::pair<Side, Side> NearestSides() const {
    const auto [x, y] = _ball.Position;
    const bool right = x >= _bounds.XMax(), left = x <= _bounds.XMin();
    const bool top = y >= _bounds.YMax(), bottom = y <= _bounds.YMin();
    if (right && top) return {Right, Top};
    if (left && top) return {Left, Top};
    if (left && bottom) return {Left, Bottom};
    if (right && bottom) return {Right, Bottom};
    // A centre strictly inside would come out as Bottom, so callers must rule it out first.
    const Side side = left ? Left : top ? Top : right ? Right : Bottom;
    return {side, side};
  }

 private:
  float Place(Side side) const {
    switch (side) {
      case Left: return _bounds.XMin();
      case Right: return _bounds.XMax();
      case Top: return _bounds.YMax();
      default: return _bounds.YMin();
    }
  }

  Line LineOf(Side side) const {
    const float a = side == Left || side == Right ? 1.f : 0.f, b = 1 - a, c = -Place(side);
    // The factor of v once u and v replace x and y in a·x + b·y + c = 0; zero when the line is
    // parallel to the travel.
    const float f = b * _cos - a * _sin;
    if (f == 0) return {kInfinity, 0};
    const auto [x, y] = _ball.Position;
    return {-(a * _cos + b * _sin) / f, -(a * x + c + b * y) / f};
  }

  Vector2 ToCourt(float u, float v) const {
    return {_ball.Position.x + u * _cos - v * _sin, _ball.Position.y + u * _sin + v * _cos};
  }

  const BallEllipse& _ball;
  const Rect& _bounds;
  float _sin, _cos;
};

// Without this, a mark centred just across the net could touch the rectangle's edge at y = 0 and
// count as in. A centre exactly at y = 0 passes.
bool OnOppositeHalf(Vector2 position, const Rect& inbounds) {
  return position.y * (inbounds.y + inbounds.height * 0.5f) < 0;
}

}  // namespace

BallEllipse BallEllipse::FromBounce(core::Vector3 position, core::Vector3 velocity) {
  return {Vector2{velocity.x, velocity.z}.Normalized(), {position.x, position.z}};
}

bool BallLandedInsideRect(const BallEllipse& ball, const Rect& inbounds) {
  if (OnOppositeHalf(ball.Position, inbounds)) return false;
  if (inbounds.Contains(ball.Position)) return true;
  const Mark mark(ball, inbounds);
  const auto [first, second] = mark.NearestSides();
  return mark.Crosses(first) && mark.Crosses(second);
}

bool CloseToLine(const BallEllipse& ball, const Rect& inbounds, float epsilon) {
  if (OnOppositeHalf(ball.Position, inbounds) || inbounds.Contains(ball.Position)) return false;
  const Mark mark(ball, inbounds);
  const auto [first, second] = mark.NearestSides();
  return mark.Distance(first) < epsilon && mark.Distance(second) < epsilon;
}

float BallDistanceToInbounds(const BallEllipse& ball, const Rect& inbounds) {
  const auto [x, y] = ball.Position;
  if (x > inbounds.XMin() && x < inbounds.XMax() && y > inbounds.YMin() && y < inbounds.YMax())
    return kInfinity;
  const Mark mark(ball, inbounds);
  const auto [first, second] = mark.NearestSides();
  // At a corner the nearer line decides, whereas CloseToLine needs both within epsilon.
  return std::min(mark.Distance(first), mark.Distance(second));
}

float BallDistanceToNearestOuterLine(const BallEllipse& ball, const Rect& inbounds, bool halfIsPositive) {
  const Mark mark(ball, inbounds);
  return std::min({mark.Distance(Left), mark.Distance(Right), mark.Distance(halfIsPositive ? Top : Bottom)});
}

}  // namespace match::official_review
