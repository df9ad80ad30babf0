#include "presentation/input/court_view.h"

#include "engine/core/scene_object.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/physics/world.h"
#include "engine/render/camera.h"
#include "presentation/effects/physical_ground.h"

namespace presentation {

using core::Vector2;
using core::Vector3;

namespace {

// Touches count in the window's pixels, cameras in the picture's.
Vector2 ToPicture(Vector2 touch, const render::Camera& camera) {
  const Vector2 screen = input::Input::ScreenSize(), picture = camera.PixelSize();
  return {touch.x * picture.x / screen.x, touch.y * picture.y / screen.y};
}

}  // namespace

core::Ray CourtView::ScreenPointToRay(Vector2 point) const {
  return _camera->ScreenToRay(ToPicture(point, *_camera));
}

Vector2 CourtView::WorldToScreenPoint(Vector3 point) const {
  const Vector3 seen = _camera->WorldToViewport(point);
  return Scale({seen.x, seen.y}, input::Input::ScreenSize());
}

Vector3 CourtView::Forward() const { return _camera->GetTransform().Forward(); }
Vector3 CourtView::Right() const { return _camera->GetTransform().Right(); }

std::optional<Vector3> CourtView::PickGround(const core::Ray& ray, float maxDistance) const {
  const auto hit = physics::World::Raycast(ray, maxDistance, {.layers = 1u << kInputGroundLayer});
  return hit ? std::optional(hit->point) : std::nullopt;
}

}  // namespace presentation
