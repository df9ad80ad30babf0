/*
 * Wraps points in a closed shell of triangles. It shifts the points slightly, spans a first
 * tetrahedron between points far apart, and then adds the others one by one. Each face carries its
 * plane with the normal outwards, and each step must keep the order of its corners, because both
 * the visibility test and the search for the rim depend on it.
 */
#include "engine/render/convex_hull.h"

namespace render {
namespace {

// Doubles, so that the tiny shifts of the points aren't lost in the rounding of the products.
struct Point {
  double x, y, z;
  Point operator-(Point o) const { return {x - o.x, y - o.y, z - o.z}; }
};
Point Cross(Point a, Point b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
double Dot(Point a, Point b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

struct Face {
  std::array<uint32_t, 3> corners;
  Point normal;
  double distance;
  bool Sees(Point p) const { return Dot(normal, p) > distance; }
};

}  // namespace

// Grows a tetrahedron point by point: faces that see the new point go, and the hole's rim is joined to it.
std::vector<std::array<uint32_t, 3>> ConvexHull(std::span<const core::Vector3> given) {
  // Each point is moved by a hair, so that no four of them lie in one plane.
  std::vector<Point> points;
  double size = 0;
  for (const auto p : given)
    size = std::max({size, std::abs(double(p.x)), std::abs(double(p.y)), std::abs(double(p.z))});
  // The fixed start makes the result the same for the same input.
  uint32_t noise = 1;
  const auto moved = [&](float f) {
    noise = noise * 1664525 + 1013904223;
    // The shift is at most a millionth of `size` either way: 0.00001 for points up to 10 from the
    // origin.
    return f + (double(noise >> 8) / (1 << 24) - 0.5) * size * 2e-6;
  };
  for (const auto p : given) {
    const double x = moved(p.x), y = moved(p.y), z = moved(p.z);
    points.push_back({x, y, z});
  }

  const auto farthest = [&](auto&& distance) {
    uint32_t best = 0;
    for (uint32_t i = 1; i < points.size(); ++i)
      if (distance(points[i]) > distance(points[best])) best = i;
    return best;
  };
  // Also guards the access to points[0] below.
  if (points.size() < 4) return {};
  const Point origin = points[0];
  const uint32_t a = farthest([&](Point p) { return Dot(p - origin, p - origin); });
  const uint32_t b = farthest([&](Point p) { return Dot(p - points[a], p - points[a]); });
  const uint32_t c = farthest([&](Point p) {
    const Point across = Cross(p - points[a], points[b] - points[a]);
    return Dot(across, across);
  });
  const Point plane = Cross(points[b] - points[a], points[c] - points[a]);
  const uint32_t d = farthest([&](Point p) { return std::abs(Dot(plane, p - points[a])); });
  // The left side is the height of `d` over the plane times the length of `plane`. The limit for
  // the height is ten times the largest shift of a coordinate, so that shifted flat points don't
  // pass as a solid.
  if (std::abs(Dot(plane, points[d] - points[a])) < std::sqrt(Dot(plane, plane)) * size * 1e-5) return {};

  std::vector<Face> faces;
  const auto add = [&](uint32_t i, uint32_t j, uint32_t k) {
    const Point normal = Cross(points[j] - points[i], points[k] - points[i]);
    faces.push_back({{i, j, k}, normal, Dot(normal, points[i])});
  };
  const bool above = Dot(plane, points[d] - points[a]) > 0;
  // Swaps two corners if needed, so that the base's normal points away from `d`.
  const auto [first, second] = above ? std::pair(c, b) : std::pair(b, c);
  add(a, first, second);
  add(a, d, first);
  add(first, d, second);
  add(second, d, a);

  std::vector<std::pair<uint32_t, uint32_t>> rim;
  for (uint32_t p = 0; p < points.size(); ++p) {
    if (p == a || p == b || p == c || p == d) continue;
    rim.clear();
    std::erase_if(faces, [&](const Face& face) {
      if (!face.Sees(points[p])) return false;
      for (size_t k = 0; k < 3; ++k) {
        // Neighbouring faces run through their common edge in opposite directions. If (1, 2, 3)
        // and (1, 3, 4) both go, 3→1 and 1→3 cancel out, and the rim is 1→2, 2→3, 3→4, 4→1.
        const std::pair edge(face.corners[k], face.corners[(k + 1) % 3]);
        const auto twin = std::ranges::find(rim, std::pair(edge.second, edge.first));
        if (twin == rim.end())
          rim.push_back(edge);
        else
          rim.erase(twin);  // the edge is between two removed faces
      }
      return true;
    });
    // The rim keeps the direction of the removed faces, so the new ones face outwards, too. For a
    // point inside the hull the rim is empty and nothing changes.
    for (const auto& [from, to] : rim) add(from, to, p);
  }
  std::vector<std::array<uint32_t, 3>> triangles;
  for (const Face& face : faces) triangles.push_back(face.corners);
  return triangles;
}

}  // namespace render
