/*
 * Moves a landing point that fell outside the inbounds area back inside, if the circle of possible
 * errors around the aim crosses the area's border. Correct decides whether a move is needed, and
 * ResortPoint draws the new point from the same generator that produced the error, so the order
 * and number of draws are part of the result.
 */
#include "match/simulation/strokes/polar_gaussian_error_stroke_intersection_strategy.h"

#include "engine/core/random.h"
#include "match/simulation/trajectory/geometry_util.h"

namespace match {

namespace {

using core::Vector2;
using core::Vector3;
using GeometryUtil::Intersection;

float Draw(core::SeededRandom& random) { return static_cast<float>(random.NextDouble()); }

Vector2 OnCircle(Vector2 center, float radius, float degrees) {
  const float angle = degrees * core::kDegreesToRadians;
  return center + Vector2{core::Cos(angle), core::Sin(angle)} * radius;
}

// Returns a random point in both the area and the circle of possible errors, or `landing` if it finds none.
Vector2 ResortPoint(float radius, Vector2 center, const core::Rect& inbounds, Vector2 landing,
                    core::SeededRandom& random) {
  const std::vector<Intersection> crossings = GeometryUtil::RectCircleIntersection(center, radius, inbounds);
  if (crossings.empty()) return landing;
  if (crossings.size() == 1) return crossings.front().Point;

  // Each round takes the arc between two neighbouring crossings, the last one pairing with the
  // first. With an aim at x = 3.5, a radius of 1 and an edge at x = 4, the crossings lie at 60 and
  // -60 degrees.
  for (size_t i = 0; i < crossings.size(); ++i) {
    const Intersection& next = crossings[(i + 1) % crossings.size()];
    const Vector2 onCircle =
        OnCircle(center, radius, core::LerpAngle(crossings[i].Angle, next.Angle, Draw(random)));

    // The part of the line from the centre to that point that lies inside the area.
    std::vector<Vector2> ends = GeometryUtil::RectLineIntersection(inbounds, onCircle, center);
    if (inbounds.Contains(center)) {
      if (ends.size() < 2) ends.push_back(center);
      if (ends.size() < 2) ends.push_back(onCircle);
    } else {
      // The line misses the area altogether, so the next arc gets its turn.
      if (ends.empty()) continue;
      if (ends.size() < 2) ends.push_back(onCircle);
    }
    const Vector2 point = core::LerpUnclamped(ends[0], ends[1], Draw(random));
    if (inbounds.Contains(point)) return point;
  }
  return landing;
}

}  // namespace

Vector3 PolarGaussianErrorStrokeIntersectionStrategy::Correct(Vector3 landing, Vector3 aim,
                                                              float largestError,
                                                              core::SeededRandom& random) const {
  // Returning here uses up no random numbers.
  if (_mode == IntersectionMode::SecondTry || _inboundsRect.Contains({landing.x, landing.z})) return landing;
  const Vector2 moved =
      ResortPoint(largestError, {aim.x, aim.z}, _inboundsRect, {landing.x, landing.z}, random);
  return {moved.x, 0, moved.y};
}

}  // namespace match
