/*
 * Rectangles and boxes along the axes, for tests of overlap, clamping and growing. Rect stores a
 * corner and a size and leaves out its upper edges; Bounds stores a center and half sizes and
 * includes all its faces. Neither checks that its size isn't negative.
 */
#pragma once

#include "engine/core/vector.h"

namespace core {

// A rectangle from its corner with the lowest x and y. On the court y stands for the world's z.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  static constexpr Rect MinMax(float xMin, float yMin, float xMax, float yMax) {
    return {xMin, yMin, xMax - xMin, yMax - yMin};
  }
  static constexpr Rect MinMax(Vector2 min, Vector2 max) { return MinMax(min.x, min.y, max.x, max.y); }

  constexpr float XMin() const { return x; }
  constexpr float YMin() const { return y; }
  constexpr float XMax() const { return x + width; }
  constexpr float YMax() const { return y + height; }
  constexpr Vector2 Min() const { return {x, y}; }
  constexpr Vector2 Max() const { return {XMax(), YMax()}; }
  constexpr Vector2 Size() const { return {width, height}; }
  constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }

  // The lower edges belong to the rectangle, the upper ones don't.
  constexpr bool Contains(Vector2 p) const { return p.x >= x && p.x < XMax() && p.y >= y && p.y < YMax(); }
  // Rectangles that only share an edge don't overlap.
  constexpr bool Overlaps(const Rect& other) const {
    return other.XMax() > x && other.x < XMax() && other.YMax() > y && other.y < YMax();
  }
  constexpr bool Encloses(const Rect& other) const {
    return other.x >= x && other.y >= y && other.XMax() <= XMax() && other.YMax() <= YMax();
  }
  // A negative amount shrinks; more than half the size leaves a negative width or height.
  constexpr Rect Grown(float by) const { return {x - by, y - by, width + 2 * by, height + 2 * by}; }
  constexpr Rect Moved(Vector2 way) const { return {x + way.x, y + way.y, width, height}; }
  constexpr Rect Intersection(const Rect& other) const {  // without a size if they don't overlap
    const Vector2 min = core::Max(Min(), other.Min());
    // The outer Max keeps the size from going negative: for x from 0 to 2 and from 5 to 7, min is
    // 5 and the upper end is raised from 2 to 5, so the width is 0.
    return MinMax(min, core::Max(min, core::Min(Max(), other.Max())));
  }
  // The result can lie on an upper edge, which Contains doesn't count as inside.
  constexpr Vector2 Clamped(Vector2 p) const {
    return {core::Clamp(p.x, x, XMax()), core::Clamp(p.y, y, YMax())};
  }
  bool operator==(const Rect&) const = default;
};

// A box along the axes.
struct Bounds {
  Vector3 center, extents;  // extents are half the size

  static constexpr Bounds MinMax(Vector3 min, Vector3 max) { return {(min + max) / 2, (max - min) / 2}; }

  constexpr Vector3 Min() const { return center - extents; }
  constexpr Vector3 Max() const { return center + extents; }
  constexpr Vector3 Size() const { return extents * 2; }
  // A point is a box without extents, so points on a face count as inside.
  constexpr bool Contains(Vector3 p) const { return Intersects({p, {}}); }
  constexpr bool Intersects(const Bounds& o) const {
    const Vector3 a = Min(), b = Max(), c = o.Min(), d = o.Max();
    return a.x <= d.x && b.x >= c.x && a.y <= d.y && b.y >= c.y && a.z <= d.z && b.z >= c.z;
  }
  constexpr Vector3 ClosestPoint(Vector3 p) const { return core::Min(core::Max(p, Min()), Max()); }
  // The box only grows, so whatever it held at first stays in it. From -1 to 1 with a point at 3,
  // it becomes -1 to 3: center 1, extent 2.
  constexpr void Encapsulate(Vector3 p) { *this = MinMax(core::Min(Min(), p), core::Max(Max(), p)); }
  constexpr void Encapsulate(const Bounds& other) {
    Encapsulate(other.Min());
    Encapsulate(other.Max());
  }
};

}  // namespace core
