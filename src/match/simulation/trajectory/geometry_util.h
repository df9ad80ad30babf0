#pragma once

#include "engine/core/rect.h"

// Circles, lines and rectangles on the ground. A Vector2 holds (x, z) of the world; angles are in degrees.
// Edges of a rectangle come in the order left, top, right, bottom.
namespace match::GeometryUtil {

using core::Rect;
using core::Vector2;

struct Intersection {
  Vector2 Point;
  float Angle = 0;  // seen from the circle's centre, in [0, 360)
};

struct Segment {
  Vector2 from, to;
};
std::array<Segment, 4> Edges(const Rect& rect);

float GetAngle(Vector2 point);  // in [0, 360)

// A tangent counts as one intersection.
void SegmentCircleIntersection(std::vector<Intersection>& intersections, Vector2 circleCenter, float radius,
                               Vector2 segmentEndA, Vector2 segmentEndB);
int SegmentCircleIntersectionCount(Vector2 circleCenter, float radius, Vector2 segmentEndA,
                                   Vector2 segmentEndB);
std::vector<Intersection> RectCircleIntersection(Vector2 circleCenter, float radius, const Rect& inbounds);
int RectCircleIntersectionCount(Vector2 circleCenter, float radius, const Rect& inbounds);
void SortCirclePoints(std::vector<Intersection>& intersections);  // by angle

// Returns where the line from `origin` to a point crosses the rectangle's edges.
std::vector<Vector2> RectLineIntersection(const Rect& inbounds, Vector2 pointOnCircle, Vector2 origin);

// Return nullopt if the lines are parallel or meet outside the segments.
std::optional<Vector2> LineLineIntersection(Vector2 l1, Vector2 l2, Vector2 l3, Vector2 l4);
std::optional<Vector2> InfiniteLineSegmentIntersection(Vector2 l1, Vector2 l2, Vector2 point,
                                                       Vector2 direction);
std::optional<Vector2> InfinteLinesIntersection(Vector2 l1, Vector2 l2, Vector2 l3, Vector2 l4);

}  // namespace match::GeometryUtil
