/*
 * Intersects segments, lines, circles and rectangles on a plane. Crossings and Meet do the algebra
 * and return shares of the way along each line, where 0 is its start and 1 its end. The public
 * functions differ in which shares they accept, and turn those into points. Rectangles are handled
 * edge by edge.
 */
#include "match/simulation/trajectory/geometry_util.h"

namespace match::GeometryUtil {
namespace {

// Where a segment crosses a circle, as shares of the way from a to b.
struct Crossings {
  std::array<float, 2> shares;
  int count = 0;

  // Solves |a + share · way − center| = radius as a quadratic. For radius 5 around the origin and
  // a segment from (−10, 0) to (10, 0), the terms are 400, −400 and 75, and the shares 0.75 and
  // 0.25.
  Crossings(Vector2 center, float radius, Vector2 a, Vector2 b) {
    const Vector2 way = b - a, from = a - center;
    const float qa = way.SqrMagnitude(), qb = 2 * Dot(from, way), qc = from.SqrMagnitude() - radius * radius;
    const float discriminant = qb * qb - 4 * qa * qc;
    // A segment without length would divide by zero below, and a negative discriminant means that
    // the line misses the circle.
    if (qa == 0 || discriminant < 0) return;
    const float root = std::sqrt(discriminant);
    Add((root - qb) * 0.5f / qa);
    // A tangent has a single solution, which must not be added twice.
    if (discriminant > 0) Add((-qb - root) * 0.5f / qa);
  }

 private:
  void Add(float share) {
    if (share >= 0 && share <= 1) shares[static_cast<size_t>(count++)] = share;
  }
};

// Where two lines meet, as shares of the ways l1 → l2 and l3 → l4.
struct Meeting {
  float first, second;
};
std::optional<Meeting> Meet(Vector2 l1, Vector2 l2, Vector2 l3, Vector2 l4) {
  const Vector2 a = l1 - l2, b = l3 - l4, between = l1 - l3;
  const float denominator = a.x * b.y - a.y * b.x;
  // Parallel lines have no single meeting point, even when they coincide. Points that coincide and
  // so give no direction end here too.
  if (core::Approximately(denominator, 0)) return std::nullopt;
  // The lines (0, 0) → (4, 0) and (1, −1) → (1, 1) have the denominator 8 and meet at shares 0.25
  // and 0.5, the point (1, 0).
  return Meeting{(between.x * b.y - between.y * b.x) / denominator,
                 -(a.x * between.y - a.y * between.x) / denominator};
}

bool Within(float share) { return share >= 0 && share <= 1; }

}  // namespace

std::array<Segment, 4> Edges(const Rect& rect) {
  const Vector2 low = rect.Min(), high = rect.Max(), topLeft{low.x, high.y}, bottomRight{high.x, low.y};
  // The edges run left, top, right, bottom, each starting where the one before ends.
  return {{{low, topLeft}, {topLeft, high}, {high, bottomRight}, {bottomRight, low}}};
}

float GetAngle(Vector2 point) {
  const float angle = core::Atan2(point.y, point.x) * core::kRadiansToDegrees;
  // Moves the angle from −180 to 180 into 0 to 360: (0, −1) gives 270 instead of −90.
  return angle < 0 ? angle + 360 : angle;
}

void SegmentCircleIntersection(std::vector<Intersection>& intersections, Vector2 center, float radius,
                               Vector2 a, Vector2 b) {
  const Crossings crossings(center, radius, a, b);
  for (int i = 0; i < crossings.count; ++i) {
    const float share = crossings.shares[static_cast<size_t>(i)];
    const Vector2 point = b * share + a * (1 - share);
    // Appends without clearing, so that RectCircleIntersection can collect all four edges in one
    // list.
    intersections.push_back({point, GetAngle(point - center)});
  }
}

int SegmentCircleIntersectionCount(Vector2 center, float radius, Vector2 a, Vector2 b) {
  return Crossings(center, radius, a, b).count;
}

std::vector<Intersection> RectCircleIntersection(Vector2 center, float radius, const Rect& inbounds) {
  std::vector<Intersection> intersections;
  // Neighbouring edges share a corner, so a circle through it can yield that point twice. The
  // count below treats corners the same way.
  for (const auto& [from, to] : Edges(inbounds))
    SegmentCircleIntersection(intersections, center, radius, from, to);
  SortCirclePoints(intersections);
  return intersections;
}

int RectCircleIntersectionCount(Vector2 center, float radius, const Rect& inbounds) {
  int count = 0;
  for (const auto& [from, to] : Edges(inbounds))
    count += SegmentCircleIntersectionCount(center, radius, from, to);
  return count;
}

void SortCirclePoints(std::vector<Intersection>& intersections) {
  // Stable, so points at equal angles keep the order in which they were found.
  std::ranges::stable_sort(intersections, {}, &Intersection::Angle);
}

std::vector<Vector2> RectLineIntersection(const Rect& inbounds, Vector2 pointOnCircle, Vector2 origin) {
  std::vector<Vector2> points;
  for (const auto& [from, to] : Edges(inbounds)) {
    // Points come in the order of the edges, not by distance from the origin.
    if (const auto point = LineLineIntersection(origin, pointOnCircle, from, to)) points.push_back(*point);
  }
  return points;
}

std::optional<Vector2> LineLineIntersection(Vector2 l1, Vector2 l2, Vector2 l3, Vector2 l4) {
  const auto meeting = Meet(l1, l2, l3, l4);
  if (!meeting || !Within(meeting->first) || !Within(meeting->second)) return std::nullopt;
  return l1 + (l2 - l1) * meeting->first;
}

std::optional<Vector2> InfiniteLineSegmentIntersection(Vector2 l1, Vector2 l2, Vector2 point,
                                                       Vector2 direction) {
  const auto meeting = Meet(l1, l2, point, point + direction);
  // Only the share on l1 → l2 is limited. The other line extends both ways from its point.
  if (!meeting || !Within(meeting->first)) return std::nullopt;
  return l1 + (l2 - l1) * meeting->first;
}

std::optional<Vector2> InfinteLinesIntersection(Vector2 l1, Vector2 l2, Vector2 l3, Vector2 l4) {
  const auto meeting = Meet(l1, l2, l3, l4);
  if (!meeting) return std::nullopt;
  // No share is checked, so the point may lie beyond the ends of both pairs.
  return l1 + (l2 - l1) * meeting->first;
}

}  // namespace match::GeometryUtil
