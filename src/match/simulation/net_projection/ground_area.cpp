/*
 * Combines outlines into triangles with a sweep over horizontal strips. EdgesOf turns the outlines
 * into sides, HeightsOf finds where to cut, and Keep walks each strip from left to right, tracking
 * which outlines it is inside. Since no sides cross within a strip, each kept piece is a
 * trapezoid. Inside and InsideExcept differ only in the outlines and the bit mask they pass.
 */
#include "match/simulation/net_projection/ground_area.h"

namespace match {
namespace {

// A side of an outline, from its lower to its upper end.
struct Edge {
  // `slope` is the change of x per unit of height, so a vertical side has slope 0.
  double x, y, top, slope;
  uint32_t outline;

  double XAt(double height) const { return x + (height - y) * slope; }
};

std::vector<Edge> EdgesOf(std::span<const GroundArea::Contour* const> outlines) {
  std::vector<Edge> edges;
  for (uint32_t outline = 0; outline < outlines.size(); ++outline) {
    const GroundArea::Contour& points = *outlines[outline];
    for (size_t i = 0; i < points.size(); ++i) {
      core::Vector2 low = points[i], high = points[(i + 1) % points.size()];
      // A horizontal side would divide by zero below. It can be left out because the ends of its
      // neighbours already mark its height.
      if (low.y == high.y || !core::IsFinite(low) || !core::IsFinite(high)) continue;
      if (low.y > high.y) std::swap(low, high);
      edges.push_back({low.x, low.y, high.y, (double(high.x) - low.x) / (double(high.y) - low.y), outline});
    }
  }
  return edges;
}

// Returns all heights at which sides begin, end or cross, in ascending order.
std::vector<double> HeightsOf(const std::vector<Edge>& edges) {
  std::vector<double> heights;
  for (size_t i = 0; i < edges.size(); ++i) {
    const Edge& a = edges[i];
    heights.insert(heights.end(), {a.y, a.top});
    for (size_t j = 0; j < i; ++j) {
      const Edge& b = edges[j];
      if (a.slope == b.slope) continue;
      // Solves for the height where both sides have the same x. For a from (0, 0) with slope 1 and
      // b from (2, 0) with slope -1, that is 0 + 2 / 2 = 1. Crossings at an end are skipped, as
      // ends are heights already.
      const double crossing = a.y + (b.XAt(a.y) - a.x) / (a.slope - b.slope);
      if (crossing > std::max(a.y, b.y) && crossing < std::min(a.top, b.top)) heights.push_back(crossing);
    }
  }
  std::ranges::sort(heights);
  return heights;
}

// Returns the area that lies inside the outlines whose bits are set in `wanted`, and outside all others. To
// find it, cuts the plane into strips between neighbouring heights.
std::vector<GroundArea::Triangle> Keep(std::span<const GroundArea::Contour* const> outlines,
                                       uint32_t wanted) {
  constexpr double kThinnest = 1e-6;
  const std::vector<Edge> edges = EdgesOf(outlines);
  const std::vector<double> heights = HeightsOf(edges);
  std::vector<GroundArea::Triangle> triangles;
  std::vector<const Edge*> crossed;
  for (size_t i = 1; i < heights.size(); ++i) {
    const double low = heights[i - 1], high = heights[i], middle = (low + high) / 2;
    // Shared corners put the same height in the list more than once, which gives strips of no
    // thickness.
    if (high - low < kThinnest) continue;
    crossed.clear();
    for (const Edge& edge : edges)
      if (edge.y < middle && edge.top > middle) crossed.push_back(&edge);
    std::ranges::sort(crossed, {}, [&](const Edge* edge) { return edge->XAt(middle); });

    uint32_t inside = 0;
    for (size_t k = 0; k + 1 < crossed.size(); ++k) {
      // Each side toggles the bit of its outline, so a part that an outline encloses twice counts
      // as outside. For sides of outlines 0, 1, 0, 1 the mask runs 1, 3, 2, and a `wanted` of 3
      // keeps only the middle piece.
      inside ^= 1u << crossed[k]->outline;
      if (inside != wanted) continue;
      const auto corner = [](const Edge* edge, double height) {
        return core::Vector2{static_cast<float>(edge->XAt(height)), static_cast<float>(height)};
      };
      const Edge *left = crossed[k], *right = crossed[k + 1];
      // Splits the trapezoid along the diagonal from lower left to upper right. Where the two
      // sides meet in a point, one of the triangles has no area.
      const core::Vector2 start = corner(left, low), end = corner(right, high);
      triangles.push_back({start, corner(left, high), end});
      triangles.push_back({start, end, corner(right, low)});
    }
  }
  return triangles;
}

std::vector<const GroundArea::Contour*> PointersTo(std::span<const GroundArea::Contour> outlines) {
  std::vector<const GroundArea::Contour*> pointers;
  for (const GroundArea::Contour& outline : outlines) pointers.push_back(&outline);
  return pointers;
}

}  // namespace

GroundArea GroundArea::Inside(std::span<const Contour> outlines) {
  GroundArea area;
  // Sets one bit per outline: two outlines give 0b11. The shift allows at most 31 outlines.
  area._triangles = Keep(PointersTo(outlines), (1u << outlines.size()) - 1);
  return area;
}

GroundArea GroundArea::InsideExcept(std::span<const Contour> outlines, const Contour& hole) {
  std::vector<const Contour*> all = PointersTo(outlines);
  all.push_back(&hole);
  GroundArea area;
  // The hole comes last, so its bit lies just above the mask and must stay clear.
  area._triangles = Keep(all, (1u << outlines.size()) - 1);
  return area;
}

float GroundArea::Size() const {
  float size = 0;
  for (const auto& [a, b, c] : _triangles) {
    const core::Vector2 side = b - a, other = c - a;
    // Half the cross product of two sides is a triangle's area. The triangles don't overlap, so
    // their areas add up.
    size += std::abs(side.y * other.x - side.x * other.y) * 0.5f;
  }
  return size;
}

}  // namespace match
