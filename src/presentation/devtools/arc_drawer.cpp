/*
 * Draws shapes for developers out of straight lines. Arcs, circles and hatching are first turned
 * into a list of points, two for each line, which MeshDrawer hands to the debug lines. The
 * overloads that take a buffer append to it and draw nothing; those that take a colour draw.
 */
#include "presentation/devtools/arc_drawer.h"

#include "engine/core/numbers.h"
#include "engine/core/rect.h"
#include "engine/core/transform.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"

namespace devtools {

using core::Quaternion;
using core::Vector3;

int32_t ArcDrawer::Draw(std::vector<Vector3>& buffer, const Arc& arc) {
  // Dividing by the share of a full circle gives 16 / (90 / 360) = 64 lines for a quarter with 16
  // points. A negative ArcAngle makes this negative: the loop then adds nothing and the result is
  // 0.
  const int32_t segments = core::TruncToInt32(float(arc.Points) / (arc.ArcAngle / 360));
  const auto point = [&](int32_t i) {
    const float angle =
        (arc.StartAngle + arc.ArcAngle * float(i) / float(segments)) * core::kDegreesToRadians;
    return arc.Center + arc.Rotation * Vector3{arc.Radius * std::cos(angle), arc.Radius * std::sin(angle), 0};
  };
  // Neighbouring lines share an end, which is stored twice because MeshDrawer reads separate
  // pairs.
  for (int32_t i = 0; i < segments; ++i) buffer.insert(buffer.end(), {point(i), point(i + 1)});
  return 2 * std::max(segments, 0);
}

void ArcDrawer::Draw(const Arc& arc, core::Color color) {
  // Keeps its memory between calls, so it must be cleared or earlier arcs would be drawn again.
  static std::vector<Vector3> buffer;
  buffer.clear();
  Draw(buffer, arc);
  MeshDrawer::Draw(buffer, color);
}

int32_t MeshDrawer::Draw(std::vector<Vector3>& buffer, std::span<const Vector3> ends) {
  buffer.insert(buffer.end(), ends.begin(), ends.end());
  return int32_t(ends.size());
}

void MeshDrawer::Draw(std::span<const Vector3> ends, core::Color color) {
  // A last point without a partner is ignored. Adding to i, instead of subtracting from the
  // unsigned size, keeps an empty span from wrapping around.
  for (size_t i = 0; i + 1 < ends.size(); i += 2) render::DebugLines::Add(ends[i], ends[i + 1], color);
}

void DrawCircle(Vector3 center, float radius, Quaternion rotation, core::Color color) {
  int32_t points = 16;
  if (const render::Camera* camera = render::Camera::Main()) {
    const float distance = Distance(camera->GetTransform().Position(), center);
    // Uses the angle in degrees of 16 times the radius as seen from the camera. With radius 1, a
    // distance of 32 gives 26 lines, 16 gives 45, cut to 42, and 160 gives 5, raised to 6.
    points =
        std::clamp(core::TruncToInt32(std::atan2(16 * radius, distance) * core::kRadiansToDegrees), 6, 42);
  }
  ArcDrawer::Draw({center, points, radius, 0, rotation}, color);
}

void DrawSphere(Vector3 center, float radius, core::Color color) {
  // Quarter turns about x and y bring the circle from the xy plane into the xz and yz planes.
  for (const Vector3 axis : {Vector3::Zero, Vector3::Right, Vector3::Up})
    DrawCircle(center, radius, Quaternion::AngleAxis(90, axis), color);
}

void DrawArea(const core::Rect& ground, core::Color color) {
  constexpr float step = 0.25f, high = 0.1f;
  render::DebugLines::Add(core::Bounds{{ground.x + ground.width / 2, 0, ground.y + ground.height / 2},
                                       {ground.width / 2, high / 2, ground.height / 2}},
                          color);
  static std::vector<Vector3> hatching;
  hatching.clear();
  // Both ends of a line satisfy x + z = along, measured from the corner, and are held at the
  // edges. In an area 2 wide and 1 high, along = 2.5 joins (2, 0.5) with (1.5, 1).
  for (float along = step; along < ground.width + ground.height; along += step) {
    const float x = std::min(along, ground.width), z = std::min(along, ground.height);
    MeshDrawer::Draw(hatching, std::array<Vector3, 2>{{{ground.x + x, 0, ground.y + along - x},
                                                       {ground.x + along - z, 0, ground.y + z}}});
  }
  MeshDrawer::Draw(hatching, color);
}

}  // namespace devtools
