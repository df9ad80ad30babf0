/*
 * Measures the camera's view rectangle in the plane through a point, and shifts signs up, down or
 * aside until they fit it.
 */
#include "presentation/effects/visible_area_at.h"

#include "engine/core/transform.h"
#include "engine/render/camera.h"

namespace presentation {

using core::Vector3;

VisibleAreaAt::VisibleAreaAt(const render::Camera& camera, Vector3 point) {
  const core::Transform& eye = camera.GetTransform();
  Right = eye.Right();
  Up = eye.Up();
  const float depth = std::abs(Dot(point - eye.Position(), eye.Forward()));
  Center = eye.Position() + eye.Forward() * depth;
  Size.y = 2 * depth * std::tan(camera.fieldOfView / 2 * core::kDegreesToRadians);
  Size.x = Size.y * camera.Aspect();
}

Vector3 VisibleAreaAt::Inside(Vector3 middle, core::Vector2 size) const {
  // Half of the leftover room bounds the middle: a view 10 high and a sign 2 high allow places
  // from -4 to 4.
  const auto push = [&](Vector3 along, float room) {
    const float place = Dot(middle - Center, along);
    middle += along * (core::Clamp(place, -room, room) - place);
  };
  push(Up, (Size.y - size.y) / 2);
  if (size.x > 0) push(Right, (Size.x - size.x) / 2);
  return middle;
}

}  // namespace presentation
