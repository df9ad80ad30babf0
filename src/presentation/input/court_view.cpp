/*
 * Converts between touch positions and the court's world through the camera currently shown, and
 * finds where a ray meets the ground.
 */
#include "presentation/input/court_view.h"

#include "engine/core/scene_object.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/physics/world.h"
#include "engine/render/camera.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/effects/physical_ground.h"

namespace presentation {

using core::Vector2;
using core::Vector3;

// Turns pixels into shares of the screen: (960, 270) on 1920 by 1080 becomes (0.5, 0.25).
Vector2 ToViewport(Vector2 touch) {
  const Vector2 screen = input::Input::ScreenSize();
  return {touch.x / screen.x, touch.y / screen.y};
}

CourtView::CourtView(GameplayCamera& camera) : _camera(&camera) {}

core::Ray CourtView::ScreenPointToRay(Vector2 point) const {
  return _camera->ShownCamera().ViewportToRay(ToViewport(point));
}

// Reverses ToViewport's scaling. The depth is dropped, so the result doesn't tell whether the
// point lies behind the camera.
Vector2 CourtView::WorldToScreenPoint(Vector3 point) const {
  const Vector3 seen = _camera->ShownCamera().WorldToViewport(point);
  return Scale({seen.x, seen.y}, input::Input::ScreenSize());
}

Vector3 CourtView::Forward() const { return _camera->ShownCamera().GetTransform().Forward(); }
Vector3 CourtView::Right() const { return _camera->ShownCamera().GetTransform().Right(); }

std::optional<Vector3> CourtView::PickGround(const core::Ray& ray, float maxDistance) const {
  // The mask has one bit set, so colliders on other layers can't block the ray.
  const auto hit = physics::World::Raycast(ray, maxDistance, {.layers = 1u << kInputGroundLayer});
  return hit ? std::optional(hit->point) : std::nullopt;
}

}  // namespace presentation
