#include "presentation/devtools/arc_drawer.h"

#include "engine/core/numbers.h"
#include "engine/core/transform.h"
#include "engine/render/camera.h"
#include "engine/render/effects.h"

namespace devtools {

using core::Quaternion;
using core::Vector3;

int32_t ArcDrawer::Draw(std::vector<Vector3>& buffer, const Arc& arc) {
  const int32_t segments = core::TruncToInt32(float(arc.Points) / (arc.ArcAngle / 360));
  const auto point = [&](int32_t i) {
    const float angle =
        (arc.StartAngle + arc.ArcAngle * float(i) / float(segments)) * core::kDegreesToRadians;
    return arc.Center + arc.Rotation * Vector3{arc.Radius * std::cos(angle), arc.Radius * std::sin(angle), 0};
  };
  for (int32_t i = 0; i < segments; ++i) buffer.insert(buffer.end(), {point(i), point(i + 1)});
  return 2 * std::max(segments, 0);
}

void ArcDrawer::Draw(const Arc& arc, core::Color color) {
  static std::vector<Vector3> buffer;
  buffer.clear();
  Draw(buffer, arc);
  for (size_t i = 0; i < buffer.size(); i += 2) render::DebugLines::Add(buffer[i], buffer[i + 1], color);
}

void DrawCircle(Vector3 center, float radius, Quaternion rotation, core::Color color) {
  int32_t points = 16;
  if (const render::Camera* camera = render::Camera::Main()) {
    const float distance = Distance(camera->GetTransform().Position(), center);
    points =
        std::clamp(core::TruncToInt32(std::atan2(16 * radius, distance) * core::kRadiansToDegrees), 6, 42);
  }
  ArcDrawer::Draw({center, points, radius, 0, rotation}, color);
}

void DrawSphere(Vector3 center, float radius, core::Color color) {
  for (const Vector3 axis : {Vector3::Zero, Vector3::Right, Vector3::Up})
    DrawCircle(center, radius, Quaternion::AngleAxis(90, axis), color);
}

}  // namespace devtools
