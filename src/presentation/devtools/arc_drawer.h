#pragma once

#include "engine/core/color.h"
#include "engine/core/quaternion.h"

namespace core {
struct Rect;
}

namespace devtools {

// Part of a circle: in the xy plane, then turned. Angles are in degrees.
struct Arc {
  core::Vector3 Center;
  // Lines in a full circle. Shorter arcs get more, not fewer: a quarter gets 4 * Points.
  int32_t Points = 16;
  float Radius = 1, StartAngle = 0;
  core::Quaternion Rotation;
  float ArcAngle = 360;
};

struct ArcDrawer {
  // Adds the ends of the arc's lines, in pairs, and returns how many.
  static int32_t Draw(std::vector<core::Vector3>& buffer, const Arc& arc);
  static void Draw(const Arc& arc, core::Color color);  // over the picture, for this frame
};

// Lines between pairs of points.
struct MeshDrawer {
  static int32_t Draw(std::vector<core::Vector3>& buffer, std::span<const core::Vector3> ends);
  static void Draw(std::span<const core::Vector3> ends,
                   core::Color color);  // over the picture, for this frame
};

// Circles that look larger in the picture are rounder.
void DrawCircle(core::Vector3 center, float radius, core::Quaternion rotation, core::Color color);
void DrawSphere(core::Vector3 center, float radius, core::Color color);  // as three circles
void DrawArea(const core::Rect& ground,
              core::Color color);  // hatched, because only lines can be drawn over everything

}  // namespace devtools
